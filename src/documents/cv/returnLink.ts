import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'

/** The way back to the store that asked for a CV; null when none did. */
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
