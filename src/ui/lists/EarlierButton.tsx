import { Button } from '@/ui/Button'
import type { Read } from './Loaded'

/**
 * Under a list of which the back end gives only the last `limit` rows: a full one may hide what came before
 * them. The read keeps its rows while more come (`keepPreviousData`).
 */
export function EarlierButton({
  read,
  limit,
  onPress,
}: {
  read: Read<readonly unknown[]>
  limit: number
  /** Asks for more. */
  onPress: () => void
}) {
  const isReading = read.isPlaceholderData
  if (!isReading && (read.data?.length ?? 0) < limit) return null
  return (
    <Button look="quiet" isBusy={isReading} onClick={onPress}>
      Ver anteriores
    </Button>
  )
}
