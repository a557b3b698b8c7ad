import { toast } from '@/ui/toast'

/**
 * Opens another site beside the application. Browsers block a window that no press asked for, as
 * some seconds after a scan was started: then the user is asked for the press.
 */
export function openWindow(url: string): void {
  const open = () => window.open(url, '_blank', 'noopener,noreferrer')
  if (navigator.userActivation.isActive) open()
  else {
    toast(`El código lleva a ${new URL(url).host}`, {
      duration: 15_000,
      action: { label: 'Abrir', onClick: open },
    })
  }
}
