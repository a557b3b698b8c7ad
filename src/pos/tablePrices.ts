import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { goodsKey } from '@/store/products/goodsKey'
import type { ProductModifier } from '@/store/records'
import type { PosCartLine, TableCartItem } from './tillRecords'

interface Goods extends Pick<PosCartLine, 'doc_forms' | 'appointment'> {
  id: WireId
  quantity: number
  modifiers: ProductModifier[]
}

/** Answers and appointments belong to the units that they were given for. */
export const isPlain = ({ doc_forms, appointment }: Goods): boolean =>
  !doc_forms?.length && !appointment

interface Part<Line> {
  line: Line
  /** What it cost when the table's guests ordered it; without one, today's price counts. */
  tablePrice?: number
}

/**
 * Parts ordered lines by whether their table's account holds them already. Till and back end both
 * ask here, so that what is collected is what is invoiced.
 */
export function partedByPrice<Line extends Goods>(
  lines: readonly Line[],
  account: readonly TableCartItem[],
): Part<Line>[] {
  const owed = account.map((item) => ({
    key: goodsKey(item),
    tablePrice: toNumber(item.price_usdt),
    left: toNumber(item.quantity),
  }))
  return lines.flatMap((line) => {
    const parts: Part<Line>[] = []
    let rest = line.quantity
    for (const item of isPlain(line) ? owed : []) {
      const quantity = item.key === goodsKey(line) ? Math.min(rest, item.left) : 0
      if (quantity === 0) continue
      item.left -= quantity
      rest -= quantity
      parts.push({ line: { ...line, quantity }, tablePrice: item.tablePrice })
    }
    return rest > 0 ? [...parts, { line: { ...line, quantity: rest } }] : parts
  })
}
