/*
 * Offers one product's link through the device's own share sheet, WhatsApp, Telegram, the
 * clipboard or a QR image. The texts and addresses for all of these come from a single call to
 * `shareTexts`, so the rows just pick the one they need. The share sheet falls back to copying
 * where it cannot be used.
 */
import { Check, Copy, MessageCircle, Package, QrCode, Send, Share2 } from 'lucide-react'
import { canShare } from '@/core/links/canShare'
import { useCopy } from '@/core/links/clipboard'
import { downloadQrForUrl } from '@/core/links/qr'
import { logFailure } from '@/core/net/failures'
import { useAuth } from '@/core/session/session'
import { shownImageUrls } from '@/store/products/productImages'
import type { Product, Store } from '@/store/records'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { Photo } from '@/ui/Photo'
import { shareTexts } from './shareTexts'

/**
 * With `noopener` the new page gets no handle on this one, and `window.open` returns null even
 * when it works. The result therefore cannot tell whether a tab was opened.
 */
const openBeside = (url: string) => window.open(url, '_blank', 'noopener,noreferrer')

/** Shares a product's link, in any of several ways. */
export function ProductShareModal({
  isOpen,
  onClose,
  product,
  store,
}: {
  isOpen: boolean
  onClose: () => void
  product: Product
  store: Pick<Store, 'slug' | 'name'>
}) {
  const { user } = useAuth()
  const { copied, copy } = useCopy()
  // The referral code goes in here, so it is settled before any way of sharing is chosen. Without
  // a signed-in user it is undefined, and the note about commissions at the end is left out too.
  const { link, message, text, price, whatsapp, telegram } = shareTexts(
    product,
    store,
    user?.my_referrer_code,
  )

  // `copy` answers whether it worked, and the toast follows that answer. This serves both the copy
  // row and the fallback of `share`.
  const copyText = async () => {
    if (await copy(text)) toast.success('Mensaje copiado al portapapeles')
    else toast.error('Error al copiar el mensaje')
  }
  const share = () => {
    const shared = { title: product.name, text: message, url: link }
    // The check gets the very object that would be shared. It must stay free of waiting: browsers
    // allow `navigator.share` just shortly after a press.
    if (!canShare(shared)) return copyText()
    // The promise also rejects when the user closes the share sheet without choosing, so a failure
    // is logged and no error toast appears.
    return navigator.share(shared).catch((error: unknown) => logFailure('Compartir:', error))
  }

  return (
    <Dialog isOpen={isOpen} title="Compartir Producto" onClose={onClose}>
      <div className="grid gap-4">
        <div className="flex items-center gap-3">
          <Photo
            sources={shownImageUrls(product).slice(0, 1)}
            sign={<Package />}
            className="size-16 shrink-0 rounded-field"
          />
          <div className="min-w-0 wrap-anywhere">
            <div className="font-semibold">{product.name}</div>
            <div className="font-bold">{price}</div>
            {product.description && (
              <p className="line-clamp-2 text-note text-soft">{product.description}</p>
            )}
          </div>
        </div>
        <List label="Formas de compartir">
          <ListRow
            icon={<Share2 />}
            title="Compartir"
            note="Usar el sistema de compartir del dispositivo"
            onPress={() => void share()}
          />
          <ListRow
            icon={<MessageCircle />}
            title="WhatsApp"
            note="Compartir por WhatsApp"
            onPress={() => openBeside(whatsapp)}
          />
          <ListRow
            icon={<Send />}
            title="Telegram"
            note="Compartir por Telegram"
            onPress={() => openBeside(telegram)}
          />
          <ListRow
            icon={copied ? <Check className="text-good" /> : <Copy />}
            title={copied ? '¡Copiado!' : 'Copiar Link'}
            note={copied ? 'Link en el portapapeles' : 'Copiar al portapapeles'}
            onPress={() => void copyText()}
          />
          <ListRow
            icon={<QrCode />}
            title="Código QR"
            note="Descargar imagen del QR"
            onPress={() => void downloadQrForUrl(link, `producto-${product.id}-qr.png`)}
          />
        </List>
        <p className="text-note text-soft">
          Link para compartir:
          <code className="mt-1 block wrap-anywhere text-ink select-all">{link}</code>
        </p>
        {user?.my_referrer_code && (
          <p className="text-note text-soft">
            💡 Este link incluye tu código de referido. Ganarás comisiones de quien se registre con
            él.
          </p>
        )}
      </div>
    </Dialog>
  )
}
