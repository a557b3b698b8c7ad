/*
 * Offers ways to pass a raffle on: a link to WhatsApp or Telegram, a copy button and a QR code.
 * All of them carry the same public link, and the messengers also get the invitation text with the
 * count of available numbers.
 */
import { Copy, MessageCircle, Send } from 'lucide-react'
import type { ReactElement } from 'react'
import { copyLink } from '@/core/links/clipboard'
import { QrImage } from '@/core/links/QrImage'
import { TELEGRAM_SHARE_URL, WHATSAPP_SHARE_URL } from '@/core/settings'
import { Button, buttonClass } from '@/ui/Button'
import { Popover } from '@/ui/overlays/Popover'
import { publicLinkOf, shareTextOf } from './texts'
import type { Room } from './useRaffleRoom'

export function ShareMenu({
  room: { raffle, available },
  trigger,
}: {
  room: Room
  trigger: ReactElement
}) {
  // The public page's link, not the room's, which roomLinkOf would give.
  const link = publicLinkOf(raffle.code)
  const text = shareTextOf(raffle, available)
  const encode = encodeURIComponent
  // WhatsApp takes one text, so the link is joined to its end, while Telegram takes link and text
  // apart. Both are encoded, since a name such as "A & B" would otherwise end the parameter at its
  // ampersand.
  const messengers = [
    ['WhatsApp', MessageCircle, `${WHATSAPP_SHARE_URL}?text=${encode(`${text} ${link}`)}`],
    ['Telegram', Send, `${TELEGRAM_SHARE_URL}?url=${encode(link)}&text=${encode(text)}`],
  ] as const
  // A tap on a messenger closes the popover at once. Copying closes it only when copyLink's
  // promise has resolved.
  return (
    <Popover startsOpen label="Compartir" trigger={trigger}>
      {(close) => (
        <div className="grid grid-cols-2 gap-2">
          {messengers.map(([name, Icon, href]) => (
            <a
              key={name}
              href={href}
              target="_blank"
              rel="noreferrer"
              className={buttonClass({ look: 'quiet' })}
              onClick={close}
            >
              <Icon />
              {name}
            </a>
          ))}
          <Button
            look="quiet"
            icon={<Copy />}
            className="col-span-2"
            onClick={() =>
              void copyLink(link, { copied: 'Enlace copiado al portapapeles' }).then(close)
            }
          >
            Copiar enlace
          </Button>
          <div className="col-span-2 mt-2 grid min-h-52 content-start justify-items-center gap-2">
            <p className="text-note text-soft">Escanea para abrir</p>
            <QrImage text={link} label="Código QR" size={180} meanwhile="Generando QR..." />
          </div>
        </div>
      )}
    </Popover>
  )
}
