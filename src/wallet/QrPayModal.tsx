/*
 * Turns a pasted, scanned or recently opened text into a transfer to a wallet address, a page
 * inside the app, or a window on another site. All three inputs end in `openQrPaymentLink`, which
 * answers what it cannot use with a toast and leaves the dialog open. A scan goes through
 * `finishScan` first, whether the native shell or the browser camera read it. An address that
 * leads somewhere is recorded for the signed-in user, and `RecentLinks` offers it at a later
 * opening.
 */
import { ScanLine } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { scanQrNative } from '@/core/device/nativeBridge'
import { isNativeShell } from '@/core/environment'
import { formatDateTime } from '@/core/format'
import { openWindow } from '@/core/links/openWindow'
import { logFailure } from '@/core/net/failures'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { selectText } from '@/ui/fields/selectText'
import { TextField } from '@/ui/fields/TextField'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import {
  destinationOf,
  isWalletAddress,
  linkInText,
  linkLabel,
  looksLikeLink,
  readLink,
} from './paymentLink'
import { QrCamera } from './qr/QrCamera'
import { readRecentLinks, recordLink } from './qr/recentLinks'
import { resolveShortLink } from './qr/resolveShortLink'

export interface QrPayModalProps {
  isOpen: boolean
  onClose: () => void
  /** Opens a transfer, if the code holds somebody's wallet address. */
  onSendTo: (address: string) => void
}

/** Opens a payment that somebody else has prepared: from its link, its QR code or the latest ones. */
export function QrPayModal({ isOpen, onClose, onSendTo }: QrPayModalProps) {
  const navigate = useNavigate()
  const { user } = useAuth()
  const [link, setLink] = useState('')
  const [isScanning, setIsScanning] = useState(false)
  // True while a scanned link is being resolved. "Usar link" is disabled meanwhile, and a disabled
  // submit button also stops Enter in the field from sending the form.
  const [isResolving, setIsResolving] = useState(false)

  // Without an argument it opens what the field holds. A caller that has just called `setLink`
  // must pass the text itself, because `link` in this closure keeps its old value until the next
  // render.
  const openQrPaymentLink = async (text = link, { source }: { source?: 'scan' } = {}) => {
    const content = linkInText(text)
    if (!content) return toast.error('Pega el link de pago QR primero')
    // Tested before the text is read as a link. This branch ends here: it neither calls `onClose`
    // nor records the address among the recent links.
    if (isWalletAddress(content)) return onSendTo(content)
    let address = looksLikeLink(content) ? readLink(content) : null
    // Only a scanned link is resolved first; a pasted or recent one is judged as it stands.
    if (address && source === 'scan') {
      setIsResolving(true)
      address = await resolveShortLink(address)
      setIsResolving(false)
    }
    // Stays falsy both for text that is no link and for a link without a known destination, so one
    // message covers the two.
    const destination = address && destinationOf(address)
    if (!destination) return toast.error('Link de pago QR inválido')
    onClose()
    // The `!` holds because a destination exists only if `address` did. The address is stored as
    // it is after resolving, since the recent links are opened without `resolveShortLink`.
    if (user) recordLink(user.id, address!.href)
    // A path stays in this app and goes through the router, which keeps the page loaded. Anything
    // else carries a full URL, and the text given to `openWindow` names only its host.
    if ('path' in destination) void navigate(destination.path)
    else openWindow(destination.url, `El código lleva a ${new URL(destination.url).host}`)
  }

  // Null and empty text both mean that nothing was read. Otherwise the text is also put into the
  // field, where it remains to be seen or corrected if it cannot be opened.
  const finishScan = (text: string | null) => {
    setIsScanning(false)
    if (!text) return toast.error('No se detectó ningún código QR válido')
    setLink(linkInText(text))
    void openQrPaymentLink(text, { source: 'scan' })
  }
  const scan = async () => {
    // The native scanner delivers its result as a promise, so it is awaited here. In the browser
    // this only mounts `QrCamera`, whose `onEnd` calls `finishScan` later.
    if (isNativeShell) {
      try {
        finishScan(await scanQrNative())
      } catch (error) {
        logFailure('Error en escaneo de QR:', error)
        toast.error('No se pudo escanear el código QR')
      }
    } else if (navigator.mediaDevices) setIsScanning(true)
    // Browsers give pages without https no camera.
    else toast.error('Tu dispositivo no soporta cámara en este navegador')
  }

  return (
    <Dialog isOpen={isOpen} title="Pagar con QR (Fuegos)" onClose={onClose}>
      <form
        className="grid gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault()
          void openQrPaymentLink()
        }}
      >
        <p className="text-soft">
          Pega el link de pago QR que recibiste (por ejemplo desde el POS o un comercio) para abrir
          la pantalla de pago sin salir de donde estás.
        </p>
        <TextField
          label="Link de pago"
          isLabelHidden
          inputMode="url"
          autoComplete="off"
          spellCheck={false}
          placeholder="https://.../store/mi-tienda/qr/qrSessionId"
          value={link}
          onChange={setLink}
          // The text is selected, so that the next link replaces it.
          onFocus={selectText}
        />
        <div className="flex gap-3 *:flex-1">
          <Button type="submit" look="quiet" disabled={isResolving}>
            Usar link
          </Button>
          <Button icon={<ScanLine />} isBusy={isResolving} onClick={scan}>
            Escanear
          </Button>
        </div>
      </form>
      {user && (
        <RecentLinks
          userId={user.id}
          onOpen={(url) => {
            setLink(url)
            void openQrPaymentLink(url)
          }}
        />
      )}
      {isScanning && <QrCamera onEnd={finishScan} />}
    </Dialog>
  )
}

/** Mounted only while the dialog shows, so that each opening reads the list again. */
function RecentLinks({ userId, onOpen }: { userId: string; onOpen: (url: string) => void }) {
  // The function form reads the stored list once per mount. Called directly, `readRecentLinks`
  // would run again with each render, such as after every character typed into the field above.
  const [links] = useState(() => readRecentLinks(userId))
  // Leaves out the heading too, so a user without recent links sees no empty section.
  if (links.length === 0) return null
  return (
    <Section title="Links recientes" className="mt-6">
      <List label="Links recientes">
        {links.map(({ url, openedAt }) => (
          <ListRow
            key={url}
            title={linkLabel(url)}
            note={formatDateTime(openedAt)}
            end={
              <Button look="quiet" size="small" onClick={() => onOpen(url)}>
                Abrir
              </Button>
            }
          />
        ))}
      </List>
    </Section>
  )
}
