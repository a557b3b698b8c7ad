/*
 * Runs the screen of a bingo game in play. `Visit` reads the game by its code through `useGame`,
 * and `RoomGate` hands the loaded room to the content. From there the room and the drawn numbers
 * flow down as props to the draw, the board and the player's cards. When a result arrives it is
 * shown along with the table, while a room that has ended without one gives way to `RoomEnd`. The
 * layout differs between desktop, a phone held sideways and an upright phone, which decides where
 * the board and the host's caller go.
 */
import { Suspense, useEffect } from 'react'
import { Link, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateDialog } from '@/core/screens/lateDialogs'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { RoomGate } from '@/games/rooms/RoomGate'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { SIDEWAYS, useMediaQuery } from '@/ui/useMediaQuery'
import { Board } from './bingo/Board'
import { Caller } from './bingo/Caller'
import { Draw } from './bingo/Draw'
import { Hall } from './bingo/Hall'
import { PlayedCard } from './bingo/PlayedCard'
import { memberOf } from './bingo/queries'
import { hasEnded, RoomEnd } from './bingo/RoomEnd'
import { useExit } from './bingo/useBingoRoom'
import { useGame } from './bingo/useGame'
import type { BingoRoom } from './bingoRecords'

/** Loaded during the game, so that the result shows at once. */
const Result = lazyPart(() => import('./bingo/Result').then((m) => m.Result))

/**
 * What the parts of the table share. Both values come from the same `useGame` call in `Visit`, so
 * the board and the cards work from one list of drawn numbers.
 */
interface Table {
  room: BingoRoom
  drawn: number[]
}

function Header({ room }: { room: BingoRoom }) {
  const exit = useExit(room.code)
  return (
    <header className="flex items-center justify-between gap-2">
      <div className="flex flex-wrap gap-x-2 text-note text-soft lg:flex-col [&_b]:text-ink">
        <h1>
          Sala: <b>{room.code}</b>
        </h1>
        <p>
          Modo: <b>{room.mode} números</b>
        </p>
        <p>
          Victoria: <b>{room.pattern_type}</b>
        </p>
      </div>
      <Button look="quiet" size="small" onClick={exit}>
        Salir
      </Button>
    </header>
  )
}

/**
 * Someone who isn't a member of the room, or has no cards, gets an empty list and a line of text
 * in place of the cards.
 */
function MyCards({ room, drawn }: Table) {
  // Cards are numbered by their place in this list, starting at 1, while their React key is the
  // card's id. If the order changes, a card keeps its state but takes another number.
  const cards = memberOf(room, useAuth().user?.id)?.cards ?? []
  // One or two cards share a desktop's whole width.
  const isFew = cards.length <= 2
  // Up to two cards of mode '90', which are nine columns wide, are stacked in one column on a
  // desktop. A single card of another mode is centred at 28rem instead; two of them keep the
  // general grid.
  const isRow = isFew && room.mode === '90'
  return (
    <Section title="Mis Cartones" className="max-lg:-mt-2 max-lg:gap-0 sideways:mt-0">
      {room.status === 'waiting' && (
        <Notice title="La partida aún no comienza">
          <Link replace to={paths.bingoRoom(room.code)} className="underline">
            Ir a la sala de espera
          </Link>
        </Notice>
      )}
      {cards.length === 0 && <p className="text-soft">No tienes cartones en esta partida.</p>}
      <div
        className={cx(
          'grid grid-cols-[repeat(auto-fill,minmax(min(100%,20rem),1fr))] gap-3',
          isFew && 'bingo-few',
          isRow ? 'lg:grid-cols-1' : cards.length === 1 && 'lg:grid-cols-[28rem] lg:justify-center',
        )}
      >
        {cards.map((card, place) => (
          <PlayedCard key={card.id} {...{ room, card, drawn }} cardNumber={place + 1} />
        ))}
      </div>
    </Section>
  )
}

/** Opens the board on a phone, which has no room for it beside the cards. */
function BoardButton({ room, drawn }: Table) {
  // The dialog gets the live `drawn` list, so the board inside follows new numbers while it is
  // open.
  const dialogs = useDialogPile<{ board: void }>()
  return (
    <>
      <IconButton label="Ver Números Cantados" icon="📋" onClick={() => dialogs.open('board')} />
      <PiledDialog of={dialogs} name="board">
        {(control) => (
          <LateDialog title="Números Cantados" {...control}>
            <Board mode={room.mode} drawn={drawn} />
          </LateDialog>
        )}
      </PiledDialog>
    </>
  )
}

function Play({
  room,
  drawn,
  hasHeardCall,
  isAuto,
}: Table & { hasHeardCall: boolean; isAuto: boolean }) {
  const isDesktop = useMediaQuery('(min-width: 64rem)', { noSsr: true })
  const isSideways = useMediaQuery(SIDEWAYS, { noSsr: true })
  const isHost = sameId(room.host_id, useAuth().user?.id)
  // False for everyone but the host. The same element is used in one of two places: in the side
  // column on a desktop or a phone held sideways, or docked on an upright phone. The two
  // conditions below are opposites and must stay so, or the host would see two callers or none.
  const caller = isHost && <Caller code={room.code} isAuto={isAuto} />
  return (
    <Hall className="max-w-7xl">
      <div className="flex flex-col gap-2 lg:grid lg:grid-cols-[21rem_1fr] lg:items-start lg:gap-5 sideways:grid sideways:grid-cols-[15rem_1fr] sideways:items-start sideways:gap-4">
        <div className="contents lg:sticky lg:top-[calc(var(--bar-top)+1rem)] lg:grid lg:gap-4 sideways:sticky sideways:top-2 sideways:grid sideways:gap-2">
          <Header room={room} />
          <Draw {...{ room, drawn, hasHeardCall }}>
            {!isDesktop && <BoardButton {...{ room, drawn }} />}
          </Draw>
          {(isDesktop || isSideways) && caller}
          {isDesktop && (
            <Card className="bg-panel/70">
              <Section title="Números Cantados">
                <Board mode={room.mode} drawn={drawn} />
              </Section>
            </Card>
          )}
        </div>
        <MyCards {...{ room, drawn }} />
      </div>
      {!isDesktop && !isSideways && caller && <Docked at="middle">{caller}</Docked>}
    </Hall>
  )
}

function Visit({ code }: { code: string }) {
  // `read` steers the gate and `result` the ending; the rest of the hook's answer goes on to
  // `Play` as it is, so its names must match the props there.
  const { read, result, ...game } = useGame(code)
  // The import starts when the visit does, long before there is a result to show. If it still
  // isn't ready by then, the `Suspense` boundary around the result keeps the table on screen
  // meanwhile.
  useEffect(() => Result.preload(), [])
  return (
    <RoomGate
      read={read}
      lobbyPath={paths.bingo}
      loading="Cargando juego..."
      unknown="Sala no encontrada"
    >
      {(room) =>
        !result && hasEnded(room.status) ? (
          <RoomEnd why={room.status} />
        ) : (
          <>
            <Play room={room} {...game} />
            <Suspense>{result && <Result result={result} room={result.room ?? room} />}</Suspense>
          </>
        )
      }
    </RoomGate>
  )
}

/**
 * The code is also the key, so going from one room to another mounts a fresh `Visit`: no state of
 * the earlier game carries over. Without a code in the address, an empty one is used.
 */
export function BingoV2GameRoom() {
  const { code = '' } = useParams()
  return <Visit key={code} code={code} />
}
