/*
 * Runs the roulette lobby, where a player starts a solo table, hosts one, joins by code or picks a
 * public table. Creating and joining are two separate writes built on the same room-entering hook,
 * and each resolves to the code of the room to enter. The two create tiles share one dialog and
 * one draft request, differing in the game mode they set. The lobby also keeps the balance fresh
 * by polling and lists the public tables from a query of its own.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleHelp, Crown, RefreshCw, User } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import { paths } from '@/core/links/paths'
import { useBalancePoll } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { JoinByCode } from '@/games/rooms/JoinByCode'
import { LobbyHeader } from '@/games/rooms/LobbyHeader'
import { RoomList } from '@/games/rooms/RoomList'
import { useEnterRoom } from '@/games/rooms/stakes'
import { Button } from '@/ui/Button'
import { Card, CardButton, Section } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { BalanceChip, WheelIcon } from './roulette/marks'
import { PUBLIC_TABLE_PX, PublicTable } from './roulette/PublicTable'
import { rouletteQueries } from './roulette/queries'
import type { RouletteTable, RouletteTableRequest } from './rouletteRecords'

const RouletteHelp = lazyPart(() => import('./roulette/RouletteHelp').then((m) => m.RouletteHelp))
const TableDialog = lazyPart(() => import('./roulette/TableDialog').then((m) => m.TableDialog))

/**
 * The draft that the create dialog starts from. It is never changed in place: both the tiles and
 * the dialog replace it through setRequest.
 */
const FIRST_REQUEST: RouletteTableRequest = {
  game_mode: 'solo',
  currency_type: 'coins',
  min_bet: 1,
  max_bet_straight: 100,
  max_bet_outside: 1000,
  is_public: true,
  name: '',
}
/**
 * Common to both ways in, so creating and joining lead to the same room route.
 */
const ENTRANCE = { game: 'roulette', path: paths.rouletteRoom } as const

export function RouletteLobby() {
  const dialogs = useDialogPile<{ create: void; help: void }>()
  // Kept above the dialog so that the settings survive closing it. They last as long as the lobby
  // is mounted.
  const [request, setRequest] = useState(FIRST_REQUEST)
  // Asks for the balance every 15 seconds, given in milliseconds, for as long as the lobby is on
  // screen.
  useBalancePoll(pollEvery(15_000))
  const tables = useQuery(rouletteQueries.publicTables)
  // Handed to the dialog, which sends it. It lives in the lobby and not in the dialog, so closing
  // the dialog doesn't discard a write that is under way.
  const creation = useEnterRoom<RouletteTableRequest>({
    ...ENTRANCE,
    // The new table's code is known only from the answer, so it is taken out of the returned
    // session. The hook works with that code, not with the whole session.
    send: async (body) =>
      (await http.post<{ session: RouletteTable }>('/api/roulette/create', body)).session.code,
    success: '¡Sesión creada!',
    failure: 'Error al crear sesión',
  })
  // The code field is busy while this runs and for as long as its outcome is open, so a second
  // join can't be started from there in the meantime. OpenOutcome names the table code it
  // concerns.
  const join = useEnterRoom<string>({
    ...ENTRANCE,
    // The body of the answer isn't used: the code that was sent is also the room to enter, so it
    // is passed on once the request succeeds. A failed request skips the then and reaches the hook
    // as a rejection.
    send: (code) => http.post(apiPath`/api/roulette/join/${code}`).then(() => code),
    // What is sent is the code itself, so it is returned as it is. The creation above gives no
    // codeOf, since its request holds no code.
    codeOf: (code) => code,
    success: 'Te has unido a la mesa',
    failure: 'Error al unirse',
  })
  // The mode is set before the dialog opens, so the dialog is drawn for the tile that was pressed.
  const create = (game_mode: RouletteTableRequest['game_mode']) => {
    // The other settings are kept. If min_bet was raised to 5 for a solo table and the dialog
    // closed, pressing "Crear Mesa" opens it with game_mode 'host' and min_bet still 5.
    setRequest({ ...request, game_mode })
    dialogs.open('create')
  }
  // Starts loading the create dialog once, after the first render, so that pressing a tile needn't
  // begin the download. The help dialog isn't preloaded and loads when it is needed.
  useEffect(() => TableDialog.preload(), [])

  return (
    <div className="grid gap-5">
      <LobbyHeader
        title={
          <>
            <WheelIcon className="size-7 animate-spin [animation-duration:5s]" /> Ruleta
          </>
        }
        note="Rueda europea clásica"
      >
        <IconButton label="Ayuda" icon={<CircleHelp />} onClick={() => dialogs.open('help')} />
      </LobbyHeader>
      <div className="flex gap-2">
        <BalanceChip currency="coins" />
        <BalanceChip currency="fires" />
      </div>

      <div className="grid grid-cols-2 gap-3 lg:grid-cols-3">
        <Tile icon={<User />} title="Jugar Solo" onPress={() => create('solo')}>
          Tú vs la casa. Gira cuando quieras.
        </Tile>
        <Tile icon={<Crown />} title="Crear Mesa" onPress={() => create('host')}>
          Sé el croupier. Invita jugadores.
        </Tile>
        <Card className="grid content-between gap-2 max-lg:col-span-2">
          <h2 className="text-section">Unirse por código</h2>
          <JoinByCode
            placeholder="Código"
            takesLetters
            isPressableEmpty
            isBusy={join.isRunning || !!join.open}
            onJoin={join.run}
          />
        </Card>
      </div>
      <OpenOutcome of={join}>{(code) => `Tu entrada a la mesa ${code}.`}</OpenOutcome>

      <Section
        title="Mesas Públicas"
        action={
          <Button
            look="quiet"
            size="small"
            icon={<RefreshCw />}
            onClick={() => void tables.refetch()}
          >
            Actualizar
          </Button>
        }
      >
        <RoomList
          read={tables}
          label="Mesas Públicas"
          failure="No pudimos leer las mesas"
          empty="No hay mesas públicas activas"
          cardPx={PUBLIC_TABLE_PX}
        >
          {(table) => <PublicTable table={table} />}
        </RoomList>
      </Section>

      <PiledDialog of={dialogs} name="create">
        {(control) => <TableDialog {...control} {...{ request, creation }} onChange={setRequest} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="help">
        {(control) => <RouletteHelp {...control} />}
      </PiledDialog>
    </div>
  )
}

/**
 * A pressable card with an icon, used for the two ways to create a table. The children are plain
 * text because they sit in a span inside the button.
 */
function Tile(props: { icon: ReactNode; title: string; onPress: () => void; children: string }) {
  return (
    <CardButton className="grid content-start gap-1" onClick={props.onPress}>
      <span className="tint mb-1 grid size-11 place-items-center rounded-full text-coin">
        {props.icon}
      </span>
      <span className="text-section">{props.title}</span>
      <span className="text-note text-soft">{props.children}</span>
    </CardButton>
  )
}
