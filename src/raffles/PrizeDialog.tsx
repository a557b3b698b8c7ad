/*
 * Shows a raffle's prize in a wide dialog, with its picture or, when `prizeImageOf` yields none,
 * an empty state, and hands the remaining control props on to `Dialog`.
 */
import { ImageOff } from 'lucide-react'
import type { DialogControl } from '@/core/dialogPile'
import { Dialog } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { prizeImageOf } from './pictures'
import type { Raffle } from './records'

export function PrizeDialog({
  raffle,
  ...control
}: DialogControl & { raffle: Pick<Raffle, 'prizeImageBase64' | 'prizeMeta'> }) {
  const image = prizeImageOf(raffle)
  // Without `prizeMeta` this is undefined, and the dialog gets no note.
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
