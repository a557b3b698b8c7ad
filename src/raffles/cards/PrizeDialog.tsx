/*
 * Shows a raffle's prize picture in a wide dialog, with the prize description as its note, or an
 * empty state when there is no picture.
 */
import { ImageOff } from 'lucide-react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { EmptyState } from '@/ui/EmptyState'
import { Dialog } from '@/ui/overlays/Dialog'
import type { Raffle } from '../records'
import { prizeImageOf } from './pictures'

export function PrizeDialog({
  raffle,
  ...control
}: DialogControl & { raffle: Pick<Raffle, 'prizeImageBase64' | 'prizeMeta'> }) {
  // The raffle's own base64 picture wins over the first of prizeMeta's images; with neither, the
  // empty state is drawn.
  const image = prizeImageOf(raffle)
  const description = raffle.prizeMeta?.prizeDescription
  return (
    <Dialog {...control} title="Premio" note={description} width="wide">
      {image ? (
        <img
          src={image}
          alt="Premio"
          className="mx-auto max-h-[70dvh] rounded-card object-contain"
        />
      ) : (
        <EmptyState icon={<ImageOff />} title="Sin imagen de premio" />
      )}
    </Dialog>
  )
}
