import { pollEvery } from '@/core/net/polling'
import type { StoreCatalogue } from './storeBySlug'

/**
 * While somebody pays: what is sold out, dearer or closed by now is told before their money goes. A
 * large catalogue is heavy on slow data.
 */
export const pollCatalogue = ({ state: { data } }: { state: { data?: StoreCatalogue } }): number =>
  pollEvery((data?.products.length ?? 0) > 500 ? 30_000 : 15_000)()
