import { pollEvery } from '@/core/net/polling'
import type { StoreCatalogue } from './storeBySlug'

/**
 * How often a catalogue is read while a buyer pays, so that what has sold out, got dearer or closed is told
 * before money is sent. A large one is read less often, as it is heavy on slow data.
 */
export const pollCatalogue = ({ state: { data } }: { state: { data?: StoreCatalogue } }): number =>
  pollEvery((data?.products.length ?? 0) > 500 ? 30_000 : 15_000)()
