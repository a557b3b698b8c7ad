import { toast } from '@/ui/overlays/toast'

/**
 * Opens an address beside the application. Browsers block a window that no press asked for, as
 * some seconds after the press: then a toast says `offer`, and its button gives the press.
 */
export function openWindow(url: string, offer: string): void {
  const open = () => window.open(url, '_blank', 'noopener,noreferrer')
  // Older browsers don't tell whether the press still counts.
  if ((navigator.userActivation as UserActivation | undefined)?.isActive) open()
  else toast(offer, { duration: 15_000, action: { label: 'Abrir', onClick: open } })
}
