import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useLeadOn } from '@/core/screens/useLeadOn'

const CreateRaffleModal = lazyPart(() =>
  import('./CreateRaffleModal').then((m) => m.CreateRaffleModal),
)

/** The wizard, which loads when it opens. It ends in the new raffle's room. */
export function WizardToRoom(control: DialogControl) {
  const leadOn = useLeadOn()
  return <CreateRaffleModal {...control} onSuccess={(code) => leadOn(paths.raffle(code))} />
}
