import { toast } from '@/ui/overlays/toast'

interface OldPrices {
  id: string
  title: string
  /**
   * The names of what has an old price. Asked again after a failure, as some prices may have
   * changed before it.
   */
  names: () => string[]
  /** How many names are shown: more would cover a phone's screen. */
  mostNamed: number
  label: string
  /** Sets the new prices; resolves to whether that worked. */
  mend: () => Promise<boolean>
}

/** Names what still has its old price, and offers to change it; the offer comes back after a failure. */
export function offerForOldPrices(left: OldPrices): void {
  const { id, title, mostNamed, label, mend } = left
  const names = left.names()
  const unnamed = names.length - mostNamed
  const more = unnamed > 0 ? ` y ${unnamed} más` : ''
  toast(`${title}: ${names.slice(0, mostNamed).join(', ')}${more}`, {
    id,
    duration: 30_000,
    action: {
      label,
      onClick: () => void mend().then((isDone) => isDone || offerForOldPrices(left)),
    },
  })
}
