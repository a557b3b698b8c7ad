import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import { toast } from '@/ui/overlays/toast'
import type { CvData } from '../cvRecords'

/** Makes the link back to the store that asked for a CV; null when none did. */
export function returnLinkOf(asked: URLSearchParams): ((cvId: WireId) => string) | null {
  const slug = asked.get('from_store')
  if (!slug || !asked.get('product_id')) return null
  return (cvId) => {
    const query = new URLSearchParams({ cv_callback: 'true', cv_id: String(cvId) })
    for (const name of ['product_id', 'modifier_id', 'modifier_group', 'from_store']) {
      const value = asked.get(name)
      if (value) query.set(name, value)
    }
    return `${paths.store(slug)}?${query}`
  }
}

/**
 * Whether a CV can be sold. Without a name it prints "Tu nombre", and a printed CV can't be
 * returned.
 */
export function isReadyToSell(data: CvData | null): boolean {
  const hasName = Boolean(data?.personal?.name?.trim())
  if (!hasName) toast.error('Falta tu nombre: escríbelo en «Datos Personales»')
  return hasName
}
