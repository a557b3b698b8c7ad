/*
 * Shows the bets and their total in a dialog, for screens where `Controls` does not list them in
 * place.
 */
import { formatShortAmount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Dialog } from '@/ui/overlays/Dialog'
import { type RouletteBet, totalOf } from '../rouletteRecords'
import { BetList } from './BetList'

export const BetsDialog = ({ bets, ...control }: DialogControl & { bets: RouletteBet[] }) => (
  <Dialog {...control} title="Mis apuestas" note={`Total: ${formatShortAmount(totalOf(bets))}`}>
    <BetList bets={bets} />
  </Dialog>
)
