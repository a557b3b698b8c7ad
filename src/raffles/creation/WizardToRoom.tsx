import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useIsHere } from '@/core/screens/useIsHere'

const CreateRaffleModal = lazyPart(() =>
  import('./CreateRaffleModal').then((m) => m.CreateRaffleModal),
)

/** The wizard, loaded when it opens, which ends in the new raffle's room. */
export function WizardToRoom(control: DialogControl) {
  const navigate = useNavigate()
  const isHere = useIsHere()
  return (
    <CreateRaffleModal
      {...control}
      onSuccess={(code) => isHere() && void navigate(paths.raffle(code))}
    />
  )
}
