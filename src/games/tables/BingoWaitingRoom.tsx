/*
 * Shows a bingo room before its game starts: the pot, the player's own seat, the other players and
 * the room's settings. `Visit` reads the room through `useWaitingRoom` and picks the screen by its
 * state: the game once it is in progress, the end notice once it is over, and otherwise
 * `Gathering`. Inside `Gathering`, `JoinPrompt` opens the card dialog by itself for a member
 * without cards.
 */
import { useState } from 'react'
import { Navigate, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { RoomGate } from '@/games/rooms/RoomGate'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { Facts } from './bingo/Facts'
import { Hall } from './bingo/Hall'
import { HelpButton } from './bingo/HelpButton'
import { MySeat } from './bingo/MySeat'
import { Players } from './bingo/Players'
import { cardsHeld, memberOf } from './bingo/queries'
import { hasEnded, RoomEnd } from './bingo/RoomEnd'
import { priceIn } from './bingo/texts'
import { useExit } from './bingo/useBingoRoom'
import { useWaitingRoom } from './bingo/useWaitingRoom'
import type { BingoRoom } from './bingoRecords'

const BingoJoinRoomModal = lazyPart(() =>
  import('./bingo/BingoJoinRoomModal').then((m) => m.BingoJoinRoomModal),
)

/** Offers cards to a member who has none, once on each visit. */
function JoinPrompt({ room }: { room: BingoRoom }) {
  // May be undefined while there is no user; the checks below take it as it is.
  const userId = useAuth().user?.id
  // The state moves one way, from 'unasked' to 'open' to 'closed'. Nothing sets it back, so a
  // player who has dismissed the dialog isn't asked again, even if they still have no cards.
  const [state, setState] = useState<'unasked' | 'open' | 'closed'>('unasked')
  // True for a member with exactly 0 cards. The host is left out, and so is a visitor who isn't a
  // member of the room.
  const needsCards =
    !sameId(room.host_id, userId) && memberOf(room, userId) && cardsHeld(room, userId) === 0
  // Decided during render and not in an effect, so the dialog follows each new reading of the
  // room. Example: a member with 0 cards moves from 'unasked' to 'open'; when a later reading
  // shows 2 cards, `needsCards` turns false and the state becomes 'closed'. Each update makes its
  // own condition false, so the renders settle.
  if (state === 'unasked' && needsCards) setState('open')
  // Closes when cards were bought on another device: a purchase here would replace them.
  if (state === 'open' && !needsCards) setState('closed')
  const close = () => setState('closed')
  return (
    <MountOnOpen isOpen={state === 'open'} onClose={close}>
      <BingoJoinRoomModal show={state === 'open'} room={room} onClose={close} />
    </MountOnOpen>
  )
}

/**
 * `readAt` is the time of the reading that `room` came from. It is passed with the room to
 * `MySeat`, so the two should come from the same query.
 */
function Gathering({ room, readAt }: { room: BingoRoom; readAt: number }) {
  const exit = useExit(room.code)
  return (
    <Hall className="max-w-4xl">
      <header className="flex flex-wrap items-center justify-between gap-3">
        <div>
          <h1 className="text-title">Sala de Espera</h1>
          <p className="flex flex-wrap gap-x-4 text-soft [&_b]:text-ink">
            <span>
              Código: <b className="select-all">{room.code}</b>
            </span>
            <span>
              Host: <b>{room.host_name}</b>
            </span>
          </p>
        </div>
        <div className="flex gap-2">
          <HelpButton about="room">Cómo funciona esta sala</HelpButton>
          <Button look="quiet" onClick={exit}>
            Salir
          </Button>
        </div>
      </header>
      <div className="grid grid-cols-1 items-start gap-3 md:grid-cols-2">
        <div className="grid grid-cols-1 gap-3">
          <Card className="text-center sideways:order-last">
            <h2 className="text-note font-semibold text-soft">Pozo Acumulado</h2>
            <p className="text-figure text-fire">{priceIn(room, room.total_pot)}</p>
            <p className="text-note text-soft">
              Distribución: 70% ganador, 20% host, 10% plataforma
            </p>
          </Card>
          <MySeat {...{ room, readAt }} />
        </div>
        <div className="grid grid-cols-1 gap-3">
          <Card>
            <Players room={room} />
          </Card>
          <Card>
            <Section title="Configuración">
              <Facts
                rows={{
                  Modo: `${room.mode ?? '-'} números`,
                  Victoria: room.pattern_type,
                  Precio: priceIn(room, room.card_cost),
                  'Max jugadores': room.max_players,
                  'Max cartones': room.max_cards_per_player ?? 1,
                }}
              />
            </Section>
          </Card>
        </div>
      </div>
      <JoinPrompt room={room} />
    </Hall>
  )
}

function Visit({ code }: { code: string }) {
  const { read, fatalError } = useWaitingRoom(code)
  // Comes before the gate, so a fatal error replaces the whole screen even when a room has already
  // been loaded.
  if (fatalError) return <RoomEnd why={{ message: fatalError }} />
  return (
    <RoomGate read={read} lobbyPath={paths.bingo} failure="Error al cargar detalles de la sala">
      {(room) => {
        // With `replace`, the waiting room leaves the browser's history. Otherwise Back would
        // return here, find the game in progress and send the player forward again.
        if (room.status === 'in_progress') return <Navigate replace to={paths.bingoPlay(code)} />
        // Tested before `Gathering`, which would otherwise show a room that is over as one still
        // waiting for players. Any status that neither test catches shows the waiting room.
        if (hasEnded(room.status)) return <RoomEnd why={room.status} />
        return <Gathering room={room} readAt={read.dataUpdatedAt} />
      }}
    </RoomGate>
  )
}

/**
 * Keyed by the code, so a move to another room starts a new visit and `JoinPrompt` may ask once
 * more there.
 */
export function BingoWaitingRoom() {
  const { code = '' } = useParams()
  return <Visit key={code} code={code} />
}
