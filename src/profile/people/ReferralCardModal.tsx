/*
 * Draws a membership card with a QR code of the user's invitation link and saves it as a file. The
 * code is made while the dialog is open, and the save button stays disabled until it exists.
 * Saving turns the card's own element into a picture through a ref, then places that picture in a
 * PDF or, inside an application, downloads it as a PNG. What is on screen is therefore what gets
 * saved.
 */
import { useQuery } from '@tanstack/react-query'
import { Download } from 'lucide-react'
import { useRef, useState } from 'react'
import { pictureOf } from '@/core/files/elementPicture'
import { createPdf } from '@/core/files/pdf'
import { useExport } from '@/core/files/useExport'
import { isInApp } from '@/core/inApp'
import { mediaUrl } from '@/core/links/media'
import { qrDataUrl } from '@/core/links/qr'
import { downloadFile } from '@/core/net/downloadFile'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { User } from '@/core/session/user'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { printableLink } from './printableLink'

/** The size of an identity card, upright, in millimetres. */
const WIDTH = 53.98
/**
 * The element below measures 300 by 475 pixels, a ratio of 0.632, and this page 53.98 by 85.6, a
 * ratio of 0.631. Keep the two close, or the picture is stretched when it fills the page.
 */
const HEIGHT = 85.6

async function saveCard(card: HTMLElement, username: string): Promise<void> {
  const fileName = `carnet-${username || 'tarvoqor'}`
  // The transparent background keeps the area outside the rounded corners unpainted. The scale
  // gives the picture more pixels than the screen size, for a sharper print.
  const picture = await pictureOf(card, { scale: 3, backgroundColor: 'transparent' })
  // Inside an application no PDF can be saved, so the picture is shown.
  if (isInApp()) return downloadFile(picture, `${fileName}.png`)
  const pdf = await createPdf({ orientation: 'portrait', unit: 'mm', format: [WIDTH, HEIGHT] })
  // The picture starts in the corner and has the size of the page, so no margin remains.
  pdf.addImage(picture, 'PNG', 0, 0, WIDTH, HEIGHT, undefined, 'FAST')
  pdf.save(`${fileName}.pdf`)
}

/** A card to print, with a code that invites others. */
export function ReferralCardModal({
  user,
  referralLink,
  ...control
}: DialogControl & { user: User; referralLink: string }) {
  const card = useRef<HTMLDivElement>(null)
  const saving = useExport({
    // The ref is set by then: the button works once the code exists, and the code is made just
    // while the dialog is open.
    write: () => saveCard(card.current!, user.username),
    success: 'Carnet descargado exitosamente',
    failure: 'Ocurrió un error al generar el carnet',
  })
  // With networkMode 'always' the query is not paused when the browser is offline. An empty link,
  // which the parent passes when there is none, makes no code.
  const { data: qr } = useQuery({
    queryKey: ['referral-card-qr', referralLink],
    enabled: control.isOpen && referralLink !== '',
    // The code holds the printable form of the link, since another person's device has to open it.
    queryFn: () => qrDataUrl(printableLink(referralLink)),
    staleTime: 0,
    networkMode: 'always',
  })

  return (
    <Dialog {...control} title="Carnet QR" ignoresBackdrop>
      <div className="grid justify-center">
        <div
          ref={card}
          className="flex h-[475px] w-[300px] flex-col items-center rounded-[20px] border border-white/15 bg-veil bg-linear-to-b from-accent/40 to-transparent to-60% px-5 py-5 text-center text-white"
        >
          <p className="text-section font-extrabold tracking-[0.25em]">TARVOQOR</p>
          <Portrait src={mediaUrl(user.avatar_url)} />
          <p className="w-full truncate text-section uppercase">
            {user.display_name || user.username || 'Usuario'}
          </p>
          <p className="w-full truncate text-white/80">@{user.username}</p>
          {user.tg_id ? <p className="w-full text-note text-white/80">ID: {user.tg_id}</p> : null}
          {/* In a grid, because Safari's pictures lose margins that come from the layout. */}
          <div className="grid grow place-items-center">
            <div className="grid size-42 place-items-center overflow-hidden rounded-field bg-white text-veil">
              {qr ? <img src={qr} alt="QR de invitación" /> : 'Cargando...'}
            </div>
          </div>
          <p className="w-full text-note font-semibold tracking-widest">Miembro Oficial</p>
        </div>
      </div>
      <DialogActions>
        <Button icon={<Download />} disabled={!qr} isBusy={saving.isRunning} onClick={saving.run}>
          {saving.isRunning ? 'Generando PDF...' : 'Descargar Carnet'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}

/** The user's picture, if its site allows it to be printed; otherwise a sign. */
function Portrait({ src }: { src: string | null | undefined }) {
  // The image is requested with crossOrigin, so a site that does not permit such use makes the
  // load fail. The sign then takes its place, whereas without the attribute the image would appear
  // but block reading the canvas when the card is saved.
  const [hasFailed, setHasFailed] = useState(false)
  return (
    <div className="my-3 grid size-22 shrink-0 place-items-center overflow-hidden rounded-full border-2 border-white/60 bg-white/10 text-figure">
      {src && !hasFailed ? (
        <img
          src={src}
          alt=""
          crossOrigin="anonymous"
          className="size-full object-cover"
          onError={() => setHasFailed(true)}
        />
      ) : (
        '👤'
      )}
    </div>
  )
}
