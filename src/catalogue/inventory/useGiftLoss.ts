import { useRef } from 'react'
import { formatAmount } from '@/core/format'
import { http } from '@/core/net/http'
import { appQueryClient } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { productQueries } from '@/store/products/productQueries'
import type { Store } from '@/store/records'
import { inventoryPath } from '@/store/stock/inventoryQueries'
import type { GiftLossMovement } from '@/store/stock/inventoryRecords'
import { tidyQuantity } from '@/store/stock/stockUnits'
import { readsOfProducts } from '../productWrites'
import { remindOfVariants } from './remindOfVariants'

/** What the browser keeps until the outcome is known. It never holds the PIN. */
type Movement = Omit<GiftLossMovement, 'store_pin'>

interface Outcome {
  /** How the stock has fallen, if no answer came and only the stock can tell the outcome. */
  fall?: { from: number; to: number }
}

/**
 * Records a gift or a loss. No read lists them, so after a lost answer the product's stock has to tell. A
 * sale at the same moment looks the same, so the toast names the figures.
 */
export function useGiftLoss(store: Store, on: { onSuccess: () => void; onFailure: () => void }) {
  const pin = useRef('')
  const listed = productQueries.light(store.id)
  const readStock = async ({ product_id }: Movement) => {
    const products = await readNow(listed)
    return toNumber(products.find(({ id }) => sameId(id, product_id))?.stock)
  }
  // The toast names product and quantity: no list shows them later, and a wrong product is quickly chosen.
  const whatLeft = ({ product_id, qty }: Movement) => {
    const products = appQueryClient.getQueryData(listed.queryKey)
    const name = products?.find(({ id }) => sameId(id, product_id))?.name
    return name && `${qty} × ${name}`
  }
  const write = useCheckedWrite({
    name: `gift-loss:${store.id}`,
    send: async (movement: Movement): Promise<Outcome> => {
      const body: GiftLossMovement = { ...movement, store_pin: pin.current }
      // A wrong PIN is answered with 403, and the back end's own text is shown.
      await http.post(`${inventoryPath(store.id)}/gift-loss`, body, { __suppress403Toast: true })
      return {}
    },
    before: readStock,
    find: async (movement, from) => {
      const to = await readStock(movement)
      return tidyQuantity(from - to) >= movement.qty ? { fall: { from, to } } : null
    },
    refreshes: readsOfProducts(store),
    success: ({ fall }, movement) =>
      fall
        ? `No llegó la respuesta, pero el stock bajó de ${formatAmount(fall.from)} a ${formatAmount(fall.to)}: el movimiento se da por registrado.`
        : doneWith('Movimiento registrado', whatLeft(movement)),
    failure: 'No se pudo registrar el movimiento',
    onSuccess: (_, { product_id, type }) => {
      on.onSuccess()
      const gone = type === 'gift' ? 'lo regalado' : 'lo perdido'
      remindOfVariants(product_id, `Resta ${gone} en «Productos».`)
    },
    onFailure: on.onFailure,
  })
  const run = ({ store_pin, ...movement }: GiftLossMovement) => {
    pin.current = store_pin
    return write.run(movement).finally(() => (pin.current = ''))
  }
  return { ...write, run }
}
