import type { BingoRoom } from '../bingoRecords'
import { formatChips } from '../shared/wager'

type Priced = Pick<BingoRoom, 'currency_type'>

export const bingoSign = ({ currency_type }: Priced) => (currency_type === 'coins' ? '🪙' : '🔥')

/** "20 fires" */
export const priceIn = ({ currency_type }: Priced, amount: unknown) =>
  `${formatChips(amount)} ${currency_type}`
