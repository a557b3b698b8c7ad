/*
 * Sums up a raffle in a grid of tiles: what can be won, how sales stand and, where they apply, the
 * public page and the winner. The live figures come from the room, and the tiles receive the pile
 * of dialogs to open details through it. The layout follows the width of the surrounding
 * container, not that of the window, so the tiles adapt wherever the grid is placed.
 */
import { Copy, ExternalLink, Gift, Trophy, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatCount, formatShortAmount } from '@/core/format'
import { copyLink } from '@/core/links/clipboard'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Photo } from '@/ui/Photo'
import { prizeImageOf } from '../cards/pictures'
import { SalesProgress } from '../cards/SalesProgress'
import { raffleSign } from '../purchase/prices'
import type { RoomPile } from './dialogs'
import { publicLinkOf } from './texts'
import '../cards/ticket.css'
import type { Room } from './useRaffleRoom'
import { OpensContact, prizeWon } from './Winners'

/**
 * Shared props of the tiles that both read the room and can open a dialog.
 */
interface Shown {
  room: Room
  dialogs: RoomPile
}

export function RoomFigures({ room, dialogs }: Shown) {
  const { raffle, winners } = room
  // The winner's tile needs a finished status and at least one winner; the tile itself relies on
  // that second check. The public page is offered for company raffles alone.
  return (
    <div className="@container">
      <div className="grid grid-cols-1 gap-3 @2xl:grid-cols-2">
        <Ticket room={room} dialogs={dialogs} />
        <Sales room={room} dialogs={dialogs} />
        {raffle.visibility === 'company' && <PublicLanding code={raffle.code} />}
        {raffle.status === 'finished' && winners.length > 0 && (
          <WinnerTile room={room} dialogs={dialogs} />
        )}
      </div>
    </div>
  )
}

/** What can be won and, on the stub, the viewer's own numbers. */
function Ticket({ room: { raffle, pot, userNumbers }, dialogs }: Shown) {
  // A prize raffle shows its prize as a button that opens the prize dialog; other modes show the
  // pot as plain text. The pot's text style changes at 10,000: 9,999 still gets text-figure and
  // 10,000 gets text-title. The viewer's numbers are cut after two lines, so the title attribute
  // carries the full list.
  return (
    <div className="raffle-ticket grid min-h-24 rounded-card text-white">
      {raffle.mode === 'prize' ? (
        <button
          type="button"
          className="flex items-center gap-3 rounded-card p-3 text-left -outline-offset-4"
          onClick={() => dialogs.openOver('prize')}
        >
          <Photo
            sources={[prizeImageOf(raffle)]}
            sign={<Gift className="size-8 text-white" />}
            className="size-16 shrink-0 rounded-field bg-white/15! @max-[25ch]:hidden"
          />
          <span className="min-w-0">
            <span className="text-note font-semibold">Premio</span>
            <span className="line-clamp-2 leading-tight font-bold wrap-anywhere">
              {raffle.prizeMeta?.prizeDescription || 'Premio'}
            </span>
          </span>
        </button>
      ) : (
        <p className="grid content-center px-4 py-3">
          <span className="text-note font-semibold">Pote Total</span>
          <span className={pot < 10_000 ? 'text-figure' : 'text-title'}>
            {raffleSign(raffle)} {formatShortAmount(pot)}
          </span>
        </p>
      )}
      <p className="my-3 grid content-center border-l-2 border-dashed border-white/50 pr-2 pl-4 text-note font-semibold">
        <span>Mis Números</span>
        <span className="text-title">{userNumbers.length}</span>
        <span className="line-clamp-2" title={userNumbers.join(', ')}>
          {userNumbers.join(', ')}
        </span>
      </p>
    </div>
  )
}

/**
 * Built from spans because a figure is also placed inside a button, where block elements such as
 * div or p aren't valid HTML.
 */
const Figure = ({ label, value }: { label: ReactNode; value: string }) => (
  <span className="grid">
    <span className="flex items-center gap-1 text-[0.6875rem] text-soft @4xl:text-note">
      {label}
    </span>
    <span className="text-section @4xl:text-title">{value}</span>
  </span>
)

/**
 * In a prize raffle the count of sold numbers gives way to the participants, and that figure
 * becomes a button that opens their dialog. The progress bar below still receives sold in either
 * mode.
 */
function Sales({ room, dialogs }: Shown) {
  const { raffle, total, sold, reserved, available, progress, participants } = room
  // The counts and the percentage arrive ready from the room and are only formatted here, so the
  // figures and the bar share the same values.
  return (
    <div className="grid content-center gap-2 rounded-card border-line @2xl:border @2xl:bg-panel @2xl:p-4">
      <div className="flex flex-wrap justify-between gap-2">
        <Figure label="Total" value={formatCount(total)} />
        {raffle.mode === 'prize' ? (
          <button
            type="button"
            className="text-left text-accent"
            onClick={() => dialogs.open('participants')}
          >
            <Figure
              label={
                <>
                  Participantes <Users className="size-3 text-accent" />
                </>
              }
              value={formatCount(participants)}
            />
          </button>
        ) : (
          <Figure label="Vendidos" value={formatCount(sold)} />
        )}
        <Figure label="Reservados" value={formatCount(reserved)} />
        <Figure label="Disponibles" value={formatCount(available)} />
        <Figure label="Progreso" value={`${progress}%`} />
      </div>
      <SalesProgress {...{ sold, available, progress }} />
    </div>
  )
}

function PublicLanding({ code }: { code: string }) {
  // One constant serves both the anchor and the copy button, so the page that opens and the
  // address that is copied are the same.
  const link = publicLinkOf(code)
  // The button stands beside the anchor and not inside it, since nested interactive elements are
  // invalid and a click on copy would also follow the link. In a narrow container the texts are
  // hidden visually but kept for screen readers.
  return (
    <Card className="flex items-center justify-between gap-2 py-1! pr-1! @2xl:col-span-2 @2xl:py-3! @2xl:pr-4!">
      <a href={link} target="_blank" rel="noopener noreferrer" className="grid grow">
        <span className="flex items-center gap-2 font-semibold">
          Landing pública <ExternalLink className="size-4 text-accent" />
        </span>
        <span className="text-note text-soft @max-2xl:sr-only">
          Comparte la página empresarial de esta rifa
        </span>
      </a>
      <Button
        look="quiet"
        size="small"
        icon={<Copy />}
        className="min-h-11! @max-2xl:w-11 @max-2xl:px-0"
        onClick={() => void copyLink(link, { copied: 'Enlace de la landing copiado' })}
      >
        <span className="@max-2xl:sr-only">Copiar enlace público</span>
      </Button>
    </Card>
  )
}

/**
 * Presents the first winner as the main one and makes the whole tile open the contact. With a
 * single winner the heading is "Ganador"; with two or more it becomes "Ganador principal". The
 * name falls back from display name to username and then to a fixed text, and an empty string
 * counts as missing at each step.
 */
function WinnerTile({ room, dialogs }: Shown) {
  // The assertion holds because RoomFigures renders this tile when winners has at least one entry.
  // Any other caller has to make the same check.
  const { displayName, username, winningNumber } = room.winners[0]!
  return (
    <OpensContact room={room} dialogs={dialogs} className="flex items-center gap-4 @2xl:col-span-2">
      <Trophy className="size-9 shrink-0 text-coin" />
      <span className="grid min-w-0">
        <span className="text-note text-soft">
          {room.winners.length > 1 ? 'Ganador principal' : 'Ganador'}
        </span>
        <span className="text-section wrap-anywhere">
          {displayName || username || 'Ganador secreto'}
        </span>
        <span className="flex flex-wrap gap-x-3 text-soft">
          {Boolean(winningNumber) && <span>Número #{winningNumber}</span>}
          <span>Premio:&nbsp;{prizeWon(room)}</span>
        </span>
      </span>
    </OpensContact>
  )
}
