import { useBalance } from '@/core/money/balance'
import { toCents } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { StakeCurrency } from './wager'

const InsufficientFiresModal = lazyPart(() =>
  import('@/core/money/InsufficientFiresModal').then((m) => m.InsufficientFiresModal),
)

/** For a stake that its player can't pay. Its screen holds a `LackOfFires`, which says so. */
export function useLackOfFires() {
  const { fires } = useBalance()
  const dialogs = useDialogPile<{ lack: number }>()
  return {
    dialogs,
    /** A dialog with a stake hides meanwhile. */
    isOpen: dialogs.isOpen('lack'),
    /** Whether Fires are missing for it, which is then said. */
    stops(currency: StakeCurrency, amount: unknown) {
      const missing = currency === 'fires' ? toCents(amount) - toCents(fires) : 0
      if (missing > 0) dialogs.open('lack', missing / 100)
      return missing > 0
    },
  }
}

/** Says how many Fires are missing, and sells them there. */
export const LackOfFires = ({
  of: { dialogs },
}: {
  of: Pick<ReturnType<typeof useLackOfFires>, 'dialogs'>
}) => (
  <PiledDialog of={dialogs} name="lack">
    {(control, missing) => <InsufficientFiresModal {...control} missingFires={missing} />}
  </PiledDialog>
)
