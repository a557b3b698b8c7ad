/*
 * Fetches the promoter's invitation link on request, copies it to the clipboard and shows it as
 * text and as a QR code. `requestInviteUrl` does the asking, `useWrite` runs it and reports the
 * outcome, and the link is kept in component state, so it is gone once the component unmounts.
 */
import { Link as LinkIcon } from 'lucide-react'
import { useState } from 'react'
import { copyText } from '@/core/links/clipboard'
import { QrImage } from '@/core/links/QrImage'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { toast } from '@/ui/overlays/toast'

const FAILURE = 'No se pudo generar el link de Ruvo'

/**
 * An answer without a link is turned into an error here. The write then fails instead of
 * succeeding with nothing to show, and `onSuccess` can rely on having a link.
 */
async function requestInviteUrl(): Promise<string> {
  const { inviteUrl } = await http.post<{ inviteUrl?: string }>('/api/commissions/ruvo/me/link')
  if (!inviteUrl) throw new Error(FAILURE)
  return inviteUrl
}

/** The promoter's personal invitation, as a link and as a QR code to show around. */
export function InviteLink() {
  // Text box and QR code both draw from this one value and appear once it holds a link, so they
  // cannot differ.
  const [link, setLink] = useState('')
  const getLink = useWrite({
    send: requestInviteUrl,
    refreshes: { nothingBecause: 'no read shows the link' },
    failure: FAILURE,
    // The link is stored before copying starts, so it is on screen even if the clipboard refuses.
    // Copying decides only the wording of the message: a failed copy still reports that the link
    // was generated.
    onSuccess: (inviteUrl) => {
      setLink(inviteUrl)
      void copyText(inviteUrl).then((isCopied) =>
        toast.success(isCopied ? 'Link de Ruvo copiado al portapapeles' : 'Link generado'),
      )
    },
    onFailure: (error) => logFailure('Error generating Ruvo link', error),
  })
  // The button stays after a link has been fetched. Pressing it again repeats the request and
  // copies the answer anew.
  return (
    <Card className="grid gap-5 sm:flex sm:items-center sm:justify-between sm:p-6">
      <div className="grid min-w-0 justify-items-start gap-4">
        <div>
          <h2 className="text-section">Tu link de Ruvo</h2>
          <p className="mt-1 max-w-prose text-soft">
            Genera o recupera tu link personal de invitación. Cada usuario que entre con tu link y
            use la plataforma sumará comisiones a este panel.
          </p>
        </div>
        <Button
          icon={<LinkIcon />}
          isBusy={getLink.isRunning}
          onClick={() => void getLink.run()}
          className="max-sm:w-full"
        >
          Generar / Copiar link
        </Button>
        {link && (
          <div className="w-full rounded-field bg-raised px-4 py-3">
            <div className="text-note text-faint">Link actual</div>
            <div className="break-all select-all">{link}</div>
          </div>
        )}
      </div>
      {link && (
        <figure className="grid shrink-0 justify-items-center gap-2">
          <QrImage text={link} label="QR link de Ruvo" size={176} />
          <figcaption className="text-note text-soft">QR para compartir tu link</figcaption>
        </figure>
      )}
    </Card>
  )
}
