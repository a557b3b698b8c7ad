import { useLocation } from 'react-router'
import { publicHeadValues } from './publicHeadValues'
import { SeoHead } from './SeoHead'

/** The head tags of the public pages. */
export function PublicSeo() {
  const { pathname, search } = useLocation()
  return <SeoHead {...publicHeadValues(pathname, search)} />
}
