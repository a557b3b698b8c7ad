import { useNavigate } from 'react-router'
import type { DialogControl } from '@/core/dialogPile'
import { lazyPart } from '@/core/lazyPart'
import { paths } from '@/core/paths'

const CreateRaffleModal = lazyPart(() =>
  import('../CreateRaffleModal').then((m) => m.CreateRaffleModal),
)

/** The wizard, loaded when it opens, which ends in the new raffle's room. */
export function WizardToRoom(control: DialogControl) {
  const navigate = useNavigate()
  return <CreateRaffleModal {...control} onSuccess={(code) => void navigate(paths.raffle(code))} />
}
