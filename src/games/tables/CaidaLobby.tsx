/*
 * Shows the lobby of Caída: a list of rooms filtered by currency, a field to join by code, and
 * dialogs for help and for a new room. Joining by code and pressing a listed room both go through
 * the same `join`, so one `JoinOutcome` serves the two. A room that the player already sits in is
 * opened by navigation instead. The draft of a new room lives in the lobby and is passed to the
 * dialog along with `creation`.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleHelp, Plus, Share2 } from 'lucide-react'
import { useDeferredValue, useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { canShare } from '@/core/links/canShare'
import { copyLink } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { useBalancePoll } from '@/core/money/balance'
import { pollEvery } from '@/core/net/polling'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { hasId } from '@/core/wire'
import { JoinByCode } from '@/games/rooms/JoinByCode'
import { JoinOutcome } from '@/games/rooms/JoinOutcome'
import { LobbyHeader } from '@/games/rooms/LobbyHeader'
import { CurrencyChoice, RoomList } from '@/games/rooms/RoomList'
import type { RoomRequest } from '@/games/rooms/StakeDialog'
import { STAKE_CARD_PX, StakeRoomCard } from '@/games/rooms/StakeRoomCard'
import type { CurrencyFilter } from '@/games/rooms/wager'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { useCaidaCreation, useCaidaJoin } from './caida/entrances'
import { caidaQueries } from './caida/queries'
import { MAX_COINS, MAX_PLAYERS } from './caidaRecords'

const CaidaHelp = lazyPart(() => import('./caida/CaidaHelp').then((m) => m.CaidaHelp))
/**
 * The type argument fixes the generic dialog to `RoomRequest`, so `request` and `onChange` are
 * checked against that shape here.
 */
const StakeDialog = lazyPart(() =>
  import('@/games/rooms/StakeDialog').then((m) => m.StakeDialog<RoomRequest>),
)

/**
 * The draft that the create dialog starts from on each mount of the lobby: a public room for 100
 * coins.
 */
const FIRST_REQUEST: RoomRequest = { mode: 'coins', bet_amount: 100, visibility: 'public' }

/**
 * Offers the device's own share sheet where `canShare` accepts the invitation, and otherwise
 * copies the link. The address is built from the public origin, not from the page's current
 * location.
 */
function shareLobby() {
  const url = publicOrigin() + paths.caida
  const invitation = {
    title: 'TarvoQOR - Lobby de Caída',
    text: 'Únete a mi lobby de Caída en TarvoQOR',
    url,
  }
  const sharing = canShare(invitation)
    ? navigator.share(invitation)
    : copyLink(url, {
        copied: 'Link del lobby copiado al portapapeles',
        byHand: 'Copia este link del lobby:',
      })
  // `navigator.share` rejects when the user closes the share sheet, which is no error worth
  // showing. Without this handler it would surface as an unhandled rejection.
  sharing.catch(() => undefined)
}

export function CaidaLobby() {
  const { user, isAdmin } = useAuth()
  const navigate = useNavigate()
  const dialogs = useDialogPile<{ create: void; help: void }>()
  const [filter, setFilter] = useState<CurrencyFilter>('all')
  // Held here and not in the dialog, so the mode, amount and visibility chosen survive closing and
  // reopening it. Leaving the lobby resets them.
  const [request, setRequest] = useState(FIRST_REQUEST)
  // An empty string stands for a missing user, as the query and the seat test below both take a
  // plain string.
  const userId = user?.id ?? ''
  // The choice control uses `filter` itself and reacts at once, while the query gets the deferred
  // value and follows in a less urgent render. A quick change of currency therefore doesn't hold
  // up the control.
  const rooms = useQuery(caidaQueries.rooms(useDeferredValue(filter), userId))
  const creation = useCaidaCreation()
  const join = useCaidaJoin()
  useBalancePoll(pollEvery(15_000))
  // Loads the create dialog's code as soon as the lobby is shown, so that the first press on the
  // button doesn't have to wait for it.
  useEffect(() => StakeDialog.preload(), [])

  return (
    <div className="grid gap-5">
      <LobbyHeader
        title="Caída / Ronda 🎴"
        note="Juego de cartas tradicional • Estrategia y Memoria • Apuestas"
      >
        <Button
          look="quiet"
          size="small"
          icon={<CircleHelp />}
          onClick={() => dialogs.open('help')}
        >
          Reglas y Ayuda
        </Button>
        {isAdmin() && (
          <Button look="quiet" size="small" icon={<Share2 />} onClick={shareLobby}>
            Compartir Lobby
          </Button>
        )}
      </LobbyHeader>

      <div className="grid items-center gap-3 lg:grid-cols-[auto_1fr_1fr]">
        <Button icon={<Plus />} onClick={() => dialogs.open('create')}>
          Crear Sala
        </Button>
        <JoinByCode placeholder="Código" isBusy={join.isRunning || !!join.open} onJoin={join.run} />
        <CurrencyChoice value={filter} onChange={setFilter} />
      </div>
      <JoinOutcome of={join} />

      <RoomList
        read={rooms}
        label="Salas de Caída"
        cardPx={STAKE_CARD_PX}
        empty={
          <EmptyState
            title="No hay salas disponibles"
            action={<Button onClick={() => dialogs.open('create')}>Crear Primera Sala</Button>}
          />
        }
      >
        {(room) => {
          // Decides both the label and the press, so they can't disagree: "Volver" navigates to
          // the room, "Unirse" runs a join. The player count beside it never shows 0: a missing or
          // empty `player_ids` counts as 1, and three ids count as 3.
          const isOwn = hasId(room.player_ids, userId)
          return (
            <StakeRoomCard
              room={room}
              state={room.status === 'waiting' ? ['Esperando', 'good'] : ['Listo', 'special']}
              detail={`${room.player_ids?.length || 1}/${MAX_PLAYERS} jugadores`}
              action={isOwn ? 'Volver' : 'Unirse'}
              onPress={() =>
                void (isOwn ? navigate(paths.caidaRoom(room.code)) : join.run(room.code))
              }
            />
          )
        }}
      </RoomList>

      <PiledDialog of={dialogs} name="create">
        {(control) => (
          <StakeDialog
            {...control}
            {...{ request, creation }}
            title="Crear Sala - Caída"
            modeLabel="Modo"
            maxCoins={MAX_COINS}
            onChange={setRequest}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="help">
        {(control) => <CaidaHelp {...control} />}
      </PiledDialog>
    </div>
  )
}
