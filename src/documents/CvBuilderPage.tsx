/*
 * Switches between the CV list, the template choice and the editor inside one route. The view is
 * plain state, so a reload begins at the list again. A CV created from a template opens in the
 * editor at once, through the same `onEdit` that the list uses.
 */
import { Suspense, useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { lazyPart } from '@/core/screens/lazyPart'
import type { WireId } from '@/core/wire'
import { PageSpinner } from '@/ui/Spinner'
import { CvList } from './cv/CvList'
import { returnLinkOf } from './cv/returnLink'

// Loaded apart from the list: it brings the sanitiser and the dialogs.
const CvEditor = lazyPart(() => import('./cv/CvEditor').then((m) => m.CvEditor))

const NewCv = lazyPart(() => import('./cv/NewCv').then((m) => m.NewCv))

type CvBuilderView = { name: 'list' | 'templates' } | { name: 'editor'; cvId: WireId }

export function CvBuilderPage() {
  const navigate = useNavigate()
  const [params] = useSearchParams()
  const [view, setView] = useState<CvBuilderView>({ name: 'list' })
  // Fetches both parts while the list is on screen, so that opening one seldom has to show the
  // spinner.
  useEffect(() => {
    CvEditor.preload()
    NewCv.preload()
  }, [])
  // The route stays the same between views, so the scroll position has to be reset here.
  const show = (next: CvBuilderView) => {
    setView(next)
    window.scrollTo(0, 0)
  }
  const onBack = () => show({ name: 'list' })
  const onEdit = (cvId: WireId) => show({ name: 'editor', cvId })
  const returnLink = returnLinkOf(params)
  // Without a return link in the address, `onReturn` is empty too, and the views get no way to
  // return.
  const onReturn = returnLink && ((cvId: WireId) => void navigate(returnLink(cvId)))

  return (
    <Suspense fallback={<PageSpinner />}>
      {view.name === 'editor' ? (
        <CvEditor key={view.cvId} cvId={view.cvId} {...{ onBack, onReturn }} />
      ) : view.name === 'templates' ? (
        <NewCv onBack={onBack} onCreated={onEdit} />
      ) : (
        <CvList onNew={() => show({ name: 'templates' })} {...{ onEdit, onReturn }} />
      )}
    </Suspense>
  )
}
