import type { DialogControl } from '@/core/dialogPile'
import { Dialog } from '@/ui/Dialog'
import { type RouletteBet, totalOf } from '../rouletteRecords'
import { formatChips } from '../shared/wager'
import { BetList } from './BetList'

export const BetsDialog = ({ bets, ...control }: DialogControl & { bets: RouletteBet[] }) => (
  <Dialog {...control} title="Mis apuestas" note={`Total: ${formatChips(totalOf(bets))}`}>
    <BetList bets={bets} />
  </Dialog>
)
