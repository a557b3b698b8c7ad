import { Button } from '@/ui/Button'
import type { Read } from './Loaded'

/**
 * Stands below a list of which the back end gives only the last `limit` rows, and asks for more. It
 * shows only while there may be earlier ones. The read needs `keepPreviousData`.
 */
export function EarlierButton({
  read,
  limit,
  onPress,
}: {
  read: Read<readonly unknown[]>
  limit: number
  /** Asks for more rows. */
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
