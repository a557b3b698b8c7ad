import { isNativeShell } from '@/core/environment'
import { copyText } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { toast } from '@/ui/overlays/toast'

/** In the native shell the link uses the public address: the shell's own opens on no other phone. */
export const invoiceLink = (sessionId: string): string =>
  (isNativeShell ? publicOrigin() : window.location.origin) + paths.transportPayment(sessionId)

export async function copyInvoiceLink(url: string): Promise<void> {
  if (await copyText(url)) return void toast.success('Link copiado')
  try {
    if (window.prompt('Copia este link:', url) !== null) toast.success('Listo')
  } catch {
    toast.error('No se pudo copiar el link')
  }
}

/** Shares the link. Without a share sheet, or when that is dismissed, the link is copied. */
export async function shareInvoiceLink(url: string): Promise<void> {
  try {
    await navigator.share({ title: 'Pago de Transporte', text: 'Paga el transporte aquí:', url })
  } catch (error) {
    const isDismissed = error instanceof DOMException && error.name === 'AbortError'
    if (!isDismissed) return copyInvoiceLink(url)
    // The share sheet has used up the press that Safari needs for copying, so a failure is ignored.
    if (await copyText(url)) toast.success('Link copiado')
  }
}
