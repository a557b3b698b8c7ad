import { useBalance } from '@/core/money/balance'
import { toCents } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { StakeCurrency } from './wager'

const InsufficientFiresModal = lazyPart(() =>
  import('@/core/money/InsufficientFiresModal').then((m) => m.InsufficientFiresModal),
)

/** Stops a stake that the player can't pay. The same screen holds a `LackOfFires`, which says so. */
export function useLackOfFires() {
  const { fires } = useBalance()
  const dialogs = useDialogPile<{ lack: number }>()
  return {
    dialogs,
    /** While this is true, the dialog with the stake hides. */
    isOpen: dialogs.isOpen('lack'),
    /** Whether Fires are missing for this stake. If so, a dialog opens. */
    stops(currency: StakeCurrency, amount: unknown) {
      const missing = currency === 'fires' ? toCents(amount) - toCents(fires) : 0
      if (missing > 0) dialogs.open('lack', missing / 100)
      return missing > 0
    },
  }
}

/** Says how many Fires are missing, and sells them. */
export const LackOfFires = ({
  of: { dialogs },
}: {
  of: Pick<ReturnType<typeof useLackOfFires>, 'dialogs'>
}) => (
  <PiledDialog of={dialogs} name="lack">
    {(control, missing) => <InsufficientFiresModal {...control} missingFires={missing} />}
  </PiledDialog>
)
