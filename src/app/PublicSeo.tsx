import { useLocation } from 'react-router'
import { publicHeadValues } from './publicHeadValues'
import { SeoHead } from './SeoHead'

/** What each public page tells about itself. */
export function PublicSeo() {
  const { pathname, search } = useLocation()
  return <SeoHead {...publicHeadValues(pathname, search)} />
}
