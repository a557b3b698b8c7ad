import { extractCoordsFromText } from '@/core/places/typedPlace'
import type { WireId } from '@/core/wire'
import { transportOperations } from '@/transport/operations'
import type { PosDeliverySetting } from '../sale/sale'

/** What it costs to deliver an order of this value. From some value on, a store may do it for free. */
export async function quoteDelivery(
  store_id: WireId,
  subtotal_usdt: number,
  { address, link }: Pick<PosDeliverySetting, 'address' | 'link'>,
) {
  const answer = await transportOperations.quote({
    kind: 'delivery',
    store_id,
    subtotal_usdt,
    // The point in the link counts, because the driver follows the link.
    to_location: {
      address: address || link,
      label: address || 'Entrega',
      link: link || undefined,
      ...extractCoordsFromText(link),
    },
  })
  return answer?.quote
}
