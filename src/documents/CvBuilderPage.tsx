import { Suspense, useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { lazyPart } from '@/core/screens/lazyPart'
import { whenIdle } from '@/core/screens/whenIdle'
import type { WireId } from '@/core/wire'
import { PageSpinner } from '@/ui/Spinner'
import { CvList } from './cv/CvList'
import { NewCv } from './cv/NewCv'
import { returnLinkOf } from './cv/returnLink'

// It brings the sanitiser; the list doesn't wait for either.
const CvEditor = lazyPart(() => import('./cv/CvEditor').then((m) => m.CvEditor))

type CvBuilderView = { name: 'list' | 'templates' } | { name: 'editor'; cvId: WireId }

export function CvBuilderPage() {
  const navigate = useNavigate()
  const [params] = useSearchParams()
  const [view, setView] = useState<CvBuilderView>({ name: 'list' })
  useEffect(() => whenIdle(CvEditor.preload), [])
  const show = (next: CvBuilderView) => {
    setView(next)
    window.scrollTo(0, 0)
  }
  const onBack = () => show({ name: 'list' })
  const onEdit = (cvId: WireId) => show({ name: 'editor', cvId })
  const returnLink = returnLinkOf(params)
  const onReturn = returnLink && ((cvId: WireId) => void navigate(returnLink(cvId)))

  if (view.name === 'editor') {
    return (
      <Suspense fallback={<PageSpinner />}>
        <CvEditor key={view.cvId} cvId={view.cvId} {...{ onBack, onReturn }} />
      </Suspense>
    )
  }
  if (view.name === 'templates') return <NewCv onBack={onBack} onCreated={onEdit} />
  return <CvList onNew={() => show({ name: 'templates' })} {...{ onEdit, onReturn }} />
}
