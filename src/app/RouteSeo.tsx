import { createHead, UnheadProvider } from '@unhead/react/client'
import { useLocation } from 'react-router'
import { headValuesOf } from './headValues'
import { SeoHead } from './SeoHead'

const head = createHead()

/** Keeps title, description and social card in step with the address. */
export function RouteSeo() {
  const { pathname, search } = useLocation()
  return (
    <UnheadProvider head={head}>
      <SeoHead {...headValuesOf(pathname, search)} />
    </UnheadProvider>
  )
}
