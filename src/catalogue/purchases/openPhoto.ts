import { safeHref } from '@/core/links/sitePaths'
import { toast } from '@/ui/overlays/toast'

/** Long enough for the new window to have loaded it. */
const ADDRESS_LIFETIME_MS = 60_000

/**
 * A temporary address for a photo, as browsers refuse to open a data URL. The address has this site's
 * origin, so only kinds of pictures that can't hold scripts get one.
 */
function temporaryAddress(photo: string): string | undefined {
  const [, type, content] =
    /^data:(image\/(?:jpe?g|png|webp|gif));base64,([\w+/]+=*)$/.exec(photo) ?? []
  if (!content) return undefined
  const bytes = Uint8Array.from(atob(content), (letter) => letter.charCodeAt(0))
  const address = URL.createObjectURL(new Blob([bytes], { type }))
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFETIME_MS)
  return address
}

export function openPhoto(photo: string): void {
  const address = safeHref(photo) ?? temporaryAddress(photo)
  if (address) window.open(address, '_blank', 'noopener,noreferrer')
  else toast.error('No se pudo abrir la imagen')
}
