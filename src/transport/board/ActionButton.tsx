import { Camera, Check, Navigation, QrCode, Store, X } from 'lucide-react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { FileButton } from '@/ui/fields/FileButton'
import type { TransportRequest } from '../records'
import type { RequestSteps } from '../trip/useRequestSteps'
import type { CardAction } from './cardActions'

// Cancelling a trip looks plain, because it is the least likely press.
const LOOKS = { primary: 'main', secondary: 'quiet', danger: 'plain' } as const
const ICONS = {
  tracking: Navigation,
  invoice: QrCode,
  accept: Check,
  arrive: Store,
  pickup: Camera,
  deliver: Check,
  confirm: Check,
  cancel: X,
}

/** An action's button. If it needs a photo, it opens the camera, unless a failed try has left one. */
export function ActionButton({
  action: { label, does, tone, needsPhoto },
  request,
  steps: { isBusy, unsentPhoto },
  onPress,
}: {
  action: CardAction
  request: TransportRequest
  steps: RequestSteps
  onPress: (photo?: File) => void
}) {
  const photo = needsPhoto && unsentPhoto(request)
  const Icon = needsPhoto ? Camera : ICONS[does]
  const button = {
    look: LOOKS[tone],
    size: 'normal',
    icon: <Icon />,
    isBusy,
    className: cx('grow px-3! whitespace-nowrap', tone === 'danger' && 'text-soft!'),
    // The label keeps its room, so that no card jumps while a step is being sent.
    children: <span className={isBusy ? 'opacity-0' : undefined}>{label}</span>,
  } as const
  return needsPhoto && !photo ? (
    <FileButton {...button} accept="image/*" capture="environment" onPick={onPress} />
  ) : (
    <Button {...button} onClick={() => onPress(photo || undefined)} />
  )
}
