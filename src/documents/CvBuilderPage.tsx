import { useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { WireId } from '@/core/wire'
import { CvEditor } from './cv/CvEditor'
import { CvList } from './cv/CvList'
import { NewCv } from './cv/NewCv'
import { returnLinkOf } from './cv/returnLink'

type CvBuilderView = { name: 'list' | 'templates' } | { name: 'editor'; cvId: WireId }

export function CvBuilderPage() {
  const navigate = useNavigate()
  const [params] = useSearchParams()
  const [view, setView] = useState<CvBuilderView>({ name: 'list' })
  const show = (next: CvBuilderView) => {
    setView(next)
    window.scrollTo(0, 0)
  }
  const onBack = () => show({ name: 'list' })
  const onEdit = (cvId: WireId) => show({ name: 'editor', cvId })
  const returnLink = returnLinkOf(params)
  const onReturn = returnLink && ((cvId: WireId) => void navigate(returnLink(cvId)))

  if (view.name === 'editor') {
    return <CvEditor key={view.cvId} cvId={view.cvId} {...{ onBack, onReturn }} />
  }
  if (view.name === 'templates') return <NewCv onBack={onBack} onCreated={onEdit} />
  return <CvList onNew={() => show({ name: 'templates' })} {...{ onEdit, onReturn }} />
}
