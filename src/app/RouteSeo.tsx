import { useLocation } from 'react-router'
import { storeSection } from '@/core/links/paths'
import { lazyPart } from '@/core/screens/lazyPart'
import { staysWithoutSession } from '@/core/session/publicPaths'
import { commonHeadValues } from './headValues'
import { SeoHead } from './SeoHead'

const PublicSeo = lazyPart(() => import('./PublicSeo').then((m) => m.PublicSeo))

/**
 * Keeps title, description and social card in step with the address. Only public pages and a
 * store's payments load texts of their own; the common ones do for the landing page.
 */
export function RouteSeo() {
  const { pathname, search } = useLocation()
  const isPublic = pathname !== '/' && staysWithoutSession({ pathname, hash: '' })
  if (isPublic || storeSection(pathname)?.section === 'qr') return <PublicSeo />
  return <SeoHead {...commonHeadValues(pathname, search)} />
}
