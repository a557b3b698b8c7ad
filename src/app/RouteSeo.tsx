import { useLocation } from 'react-router'
import { headValuesOf } from './headValues'
import { SeoHead } from './SeoHead'

/** Keeps title, description and social card in step with the address. */
export function RouteSeo() {
  const { pathname, search } = useLocation()
  return <SeoHead {...headValuesOf(pathname, search)} />
}
