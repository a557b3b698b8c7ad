import { toast } from '@/ui/overlays/toast'

interface OldPrices {
  id: string
  title: string
  /** Asked anew after a failure, which may have mended some. */
  names: () => string[]
  /** More names would cover a phone's screen. */
  mostNamed: number
  label: string
  /** Resolves to whether it worked. */
  mend: () => Promise<boolean>
}

/** Names what still has the price of before, and offers to mend it, again when that has failed. */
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
