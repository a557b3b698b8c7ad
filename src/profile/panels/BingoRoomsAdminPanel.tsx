/*
 * Lets an administrator look through all bingo rooms and close an active one. The outer component
 * loads the list; the inner one splits it into tabs, filters it by code and owns the closing. A
 * closing goes from the confirmation through a fresh comparison with the list on screen to the
 * delete request, and its outcome is looked up in the same query. Only one closing can run at a
 * time, because every card depends on the same write.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { asId } from '@/core/kept'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import { SearchField } from '@/ui/fields/SearchField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Loaded } from '@/ui/lists/Loaded'
import { ProfileSection, Sentence } from '../page/ProfileSection'
import { profileQueries } from '../queries'
import type { BingoAdminRoom } from '../records'
import { BingoRoomCard, hasEnded, isActive } from './BingoRoomCard'

/**
 * The answer may have no body, so the message is optional twice over.
 */
type Closed = { message?: string } | undefined

function closingQuestion(room: BingoAdminRoom): string {
  // The refund and the warning appear only if somebody holds cards. A missing count compares as
  // false and gives the short text.
  const consequence =
    room.players_with_cards > 0
      ? [
          `Jugadores con cartones: ${room.players_with_cards}`,
          `Total a reembolsar: ${room.total_collected ?? 0} ${room.currency_type ?? ''}`,
          '',
          'Esta acción NO se puede deshacer.',
        ]
      : ['Sin jugadores con cartones.', '']
  return [
    `⚠️ CERRAR SALA #${room.code}`,
    '',
    `Host: ${room.host_name ?? '-'}`,
    `Estado: ${room.status ?? '-'}`,
    ...consequence,
    '¿Continuar?',
  ].join('\n')
}

/** All bingo rooms of the platform. Closing one gives its players their money back. */
export function BingoRoomsAdminPanel() {
  const rooms = useQuery(profileQueries.bingoRooms)
  return (
    <ProfileSection title="🔧 Salas de Bingo (Administración)">
      <p className="-mt-2 text-note text-soft">Panel de administración global - Solo mavo/admin</p>
      <Loaded
        read={rooms}
        failure="No pudimos cargar las salas"
        skeleton={<Sentence>Cargando salas...</Sentence>}
      >
        {(all) => <Rooms all={all} />}
      </Loaded>
    </ProfileSection>
  )
}

/**
 * Mounted once the rooms are loaded, so the list is there from the first render for the comparison
 * made before a closing.
 */
function Rooms({ all }: { all: BingoAdminRoom[] }) {
  const [tab, setTab] = useState<'active' | 'finished'>('active')
  const [search, setSearch] = useState('')
  // Isn't cleared afterwards; the hourglass also needs close.isRunning, so an old code here has no
  // effect.
  const [closing, setClosing] = useState<WireId>()
  const close = useCheckedWrite<WireId, Closed>({
    name: 'close-bingo-room',
    input: asId,
    send: (code: WireId) =>
      http.delete<Closed>(apiPath`/api/bingo/v2/rooms/${code}`, undefined, {
        isDirect: true,
      }),
    before: async (code) => {
      // Read again, because the list isn't polled: a room without players may have begun meanwhile.
      const factsIn = (rooms: BingoAdminRoom[]) => {
        // Reduces a room to what the decision rests on: its status, and whether anyone holds
        // cards. A room that is gone gives undefined, which differs from any such text.
        const room = rooms.find((one) => sameId(one.code, code))
        return room && `${room.status} ${room.players_with_cards > 0}`
      }
      // For example, "waiting false" on screen against "waiting true" now means that the first
      // cards were taken, and the closing stops. Going from 3 to 5 holders leaves the text the
      // same and doesn't stop it.
      if (factsIn(await readNow(profileQueries.bingoRooms)) !== factsIn(all)) {
        throw new Error(
          'La sala cambió mientras tanto. Ya la ves al día: revísala y decide otra vez.',
        )
      }
      return null
    },
    // A closed room is recognised by the status "cancelled"; one that is "finished" ended by
    // itself and doesn't count.
    find: async (code) => {
      const now = await readNow(profileQueries.bingoRooms)
      return now.some((room) => sameId(room.code, code) && room.status === 'cancelled') ? {} : null
    },
    refreshes: [OPEN_ROOMS],
    movesMoney: true,
    // An outcome found by reading the rooms is an empty object without a message, so the fixed
    // text takes over.
    success: (answer) => answer?.message || 'Sala cerrada exitosamente',
    failure: { refused: 'No se pudo cerrar la sala', otherwise: 'Error al cerrar la sala' },
  })
  // Declining the question ends here, before anything is read or sent.
  const askToClose = (room: BingoAdminRoom) => {
    if (!window.confirm(closingQuestion(room))) return
    setClosing(room.code)
    void close.run(room.code)
  }

  // The counts on the tabs come from these full lists, so they don't shrink while the user
  // searches.
  const tabs = { active: all.filter(isActive), finished: all.filter(hasEnded) }
  // Compares as text and anywhere in the code: "12" keeps 12, 312 and 1204. An empty search keeps
  // all rooms of the tab.
  const shown = tabs[tab].filter(({ code }) => String(code).includes(search))
  const none = `No hay salas ${tab === 'active' ? 'activas' : 'terminadas'}`

  return (
    <>
      <div className="grid grid-cols-1 items-center gap-2.5 sm:grid-cols-2">
        <SearchField label="Buscar por código de sala..." value={search} onChange={setSearch} />
        <SegmentedChoice
          label="Qué salas ver"
          isLabelHidden
          options={[
            { value: 'active', label: `🎮 Activas (${tabs.active.length})` },
            { value: 'finished', label: `📜 Terminadas (${tabs.finished.length})` },
          ]}
          value={tab}
          onChange={setTab}
        />
      </div>
      <OpenOutcome of={close}>{(code) => `El cierre de la sala #${code}.`}</OpenOutcome>
      {shown.length === 0 && (
        <Sentence>{search ? `No se encontraron salas con código "${search}"` : none}</Sentence>
      )}
      <ul className="grid grid-cols-1 gap-2.5 empty:hidden sm:grid-cols-2">
        {shown.map((room) => (
          <BingoRoomCard
            key={room.id}
            room={room}
            isClosing={close.isRunning && closing === room.code}
            mayClose={!close.isRunning && close.open === undefined}
            onClose={() => askToClose(room)}
          />
        ))}
      </ul>
    </>
  )
}
