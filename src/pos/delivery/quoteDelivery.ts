import { extractCoordsFromText } from '@/core/places/typedPlace'
import type { WireId } from '@/core/wire'
import { transportOperations } from '@/transport/operations'
import type { PosDeliverySetting } from '../sale/sale'

/** What bringing an order of this worth costs; from some worth on, stores may bring it for nothing. */
export async function quoteDelivery(
  store_id: WireId,
  subtotal_usdt: number,
  { address, link }: Pick<PosDeliverySetting, 'address' | 'link'>,
) {
  const answer = await transportOperations.quote({
    kind: 'delivery',
    store_id,
    subtotal_usdt,
    // The driver follows the link, so that is how far it is.
    to_location: {
      address: address || link,
      label: address || 'Entrega',
      link: link || undefined,
      ...extractCoordsFromText(link),
    },
  })
  return answer?.quote
}
