/*
 * Builds a store's link once and offers it in four ways: by WhatsApp, by Telegram, on the
 * clipboard and as a QR image. All four carry the same link, so the referral code goes along
 * whichever the user picks.
 */
import { Copy, MessageCircle, QrCode, Send } from 'lucide-react'
import type { ReactElement } from 'react'
import { copyText } from '@/core/links/clipboard'
import { storeUrl } from '@/core/links/links'
import { downloadQrForUrl } from '@/core/links/qr'
import { TELEGRAM_SHARE_URL, WHATSAPP_SHARE_URL } from '@/core/settings'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import { Menu } from '@/ui/overlays/Menu'
import { toast } from '@/ui/overlays/toast'

/**
 * With noopener the browser returns null even when the window opens, so the result can't tell
 * success from failure.
 */
const openBeside = (url: string) => window.open(url, '_blank', 'noopener,noreferrer')

/** Shares a store's link, with the user's referral code. */
export function StoreShareMenu({
  entry: { store_slug: slug, store_name },
  referrerCode,
  trigger,
}: {
  entry: StoreStaffEntry
  referrerCode: string | null | undefined
  trigger: ReactElement
}) {
  // The code is escaped to stay one parameter: "A&B" gives "?ref=A%26B". This relies on storeUrl
  // returning an address without a query.
  const link = storeUrl(slug) + (referrerCode ? `?ref=${encodeURIComponent(referrerCode)}` : '')
  const message = `Mira la tienda ${store_name || 'Mi tienda'} en TarvoQOR`
  // The link is escaped a second time inside the text, so %26 becomes %2526 and is whole again
  // after one decoding.
  const whatsapp = `${WHATSAPP_SHARE_URL}?text=${encodeURIComponent(`${message} ${link}`)}`
  const telegram = `${TELEGRAM_SHARE_URL}?url=${encodeURIComponent(link)}&text=${encodeURIComponent(message)}`
  const copy = async () => {
    // If the clipboard refuses, the prompt shows the link for copying by hand.
    if (await copyText(link)) toast.success('Link de tienda copiado')
    else window.prompt('Copia este link de tu tienda:', link)
  }
  const saveQr = () => downloadQrForUrl(link, `tienda-${slug}-qr.png`)

  return (
    <Menu
      startsOpen
      align="start"
      trigger={trigger}
      items={[
        { label: 'WhatsApp', icon: <MessageCircle />, onSelect: () => openBeside(whatsapp) },
        { label: 'Telegram', icon: <Send />, onSelect: () => openBeside(telegram) },
        { label: 'Copiar enlace', icon: <Copy />, onSelect: () => void copy() },
        { label: 'Descargar QR', icon: <QrCode />, onSelect: () => void saveQr() },
      ]}
    />
  )
}
