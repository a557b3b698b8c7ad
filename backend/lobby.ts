import type { ActiveRoom, BingoGrace, TransportRequest } from '@/shell/records'
import type { ActiveGames, ActiveRoomRef, LobbyOffer } from '@/shell/lobbyRecords'
import type { Family } from './backend.ts'
import { PEOPLE, STORES } from './people.ts'
import { refuse } from './refusal.ts'

/** A game room, as far as people find it, join it and come back to it. */
export interface StoredRoom {
  id: string
  game_type: 'bingo' | 'tictactoe'
  code: string
  name: string
  host_id: string
  player_ids: string[]
  max_players: number
  mode: 'coins' | 'fires'
  pot: number
  /** Of a bingo room; "75" without it. */
  balls?: string
  status: 'waiting' | 'playing' | 'finished' | 'cancelled'
  /** When a player left, in ms. */
  left_at: Record<string, number>
  bingo?: {
    mode: string
    winning_pattern: string
    card_price: number
    /** How many each player has paid for. */
    cards: Record<string, number>
    created_at: string
    finished_at?: string
  }
}

export interface LobbyState {
  rooms: StoredRoom[]
  rides: TransportRequest[]
  offers: LobbyOffer[]
}

export const lobbyState = (): LobbyState => ({
  rooms: [
    {
      id: 'room-bingo',
      game_type: 'bingo',
      code: '482913',
      name: 'Bingo de la tarde',
      host_id: PEOPLE.valeria.id,
      player_ids: [PEOPLE.valeria.id, PEOPLE.maria.id, PEOPLE.miguel.id],
      max_players: 20,
      mode: 'fires',
      pot: 120,
      status: 'playing',
      left_at: {},
      bingo: {
        mode: '75',
        winning_pattern: 'line',
        card_price: 10,
        cards: { [PEOPLE.valeria.id]: 6, [PEOPLE.maria.id]: 2, [PEOPLE.miguel.id]: 4 },
        created_at: new Date(Date.now() - 20 * 60_000).toISOString(),
      },
    },
    {
      id: 'room-tictactoe',
      game_type: 'tictactoe',
      code: '115204',
      name: 'La Vieja',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      max_players: 2,
      mode: 'coins',
      pot: 50,
      status: 'waiting',
      left_at: {},
    },
  ],
  rides: [
    {
      id: 'ride-valeria',
      kind: 'ride',
      status: 'open',
      requester_user_id: PEOPLE.valeria.id,
      from_location: { label: 'Plaza Altamira', address: 'Av. Francisco de Miranda, Caracas' },
      to_location: { label: 'Centro Comercial El Recreo', address: 'Sabana Grande, Caracas' },
      created_at: new Date(Date.now() - 4 * 60_000).toISOString(),
      fare_fires: 350,
    },
    {
      id: 'delivery-espiga',
      kind: 'delivery',
      status: 'open',
      requester_user_id: PEOPLE.luis.id,
      from_location: { label: STORES.espiga.name, address: 'Av. Principal de Chacao, Caracas' },
      to_location: { label: 'Residencias El Ávila', address: 'Los Palos Grandes, Caracas' },
      created_at: new Date(Date.now() - 11 * 60_000).toISOString(),
      fare_fires: 180,
    },
  ],
  offers: [
    {
      id: 'offer-cachitos',
      title: '2x1 en cachitos hasta el domingo',
      store_name: STORES.espiga.name,
      store_slug: STORES.espiga.slug,
      store_id: STORES.espiga.id,
      scope: 'store',
      lobby_image_url: '/seed/offer-cachitos.svg',
    },
    {
      id: 'offer-los-roques',
      title: 'Fin de semana en Los Roques desde $180',
      store_name: STORES.brisa.name,
      store_slug: STORES.brisa.slug,
      store_id: STORES.brisa.id,
      scope: 'store',
      lobby_image_url: '/seed/offer-los-roques.svg',
    },
  ],
})

/** How long a player who left a bingo room may come back. */
const GRACE_MS = 60_000

export const isOpen = ({ status }: StoredRoom) => status === 'waiting' || status === 'playing'

const roomPath = ({ game_type, code, status }: StoredRoom) => {
  if (game_type === 'tictactoe') return `/tictactoe/room/${code}`
  return status === 'waiting' ? `/bingo/v2/room/${code}` : `/bingo/v2/play/${code}`
}

/** What is going on now: open rooms, rides, offers. */
export const lobby: Family = {
  routes(router, backend) {
    const { world } = backend
    const nameOf = (userId: string | undefined) =>
      world.users.find(({ id }) => id === userId)?.username ?? ''
    const roomsOf = (userId: string) =>
      world.rooms.filter((room) => isOpen(room) && room.player_ids.includes(userId))

    router.get('/rooms/active', (req, res) => {
      const rooms: ActiveRoomRef[] = roomsOf(backend.userOf(req).id).map((room) => ({
        game_type: room.game_type,
        code: room.code,
        host_username: nameOf(room.host_id),
        status: room.status,
      }))
      res.json({ rooms } satisfies { rooms: ActiveRoomRef[] })
    })
    router.get('/rooms/find/:code', (req, res) => {
      const room = world.rooms.find(({ code }) => code === req.params.code)
      if (!room) return refuse(404, 'Sala no encontrada', { code: 'ROOM_NOT_FOUND' })
      if (room.status === 'finished')
        return refuse(410, 'Sala finalizada', { code: 'ROOM_FINISHED' })
      if (room.status === 'cancelled') {
        return refuse(410, 'Sala cancelada', { code: 'ROOM_CANCELLED' })
      }
      res.json({ redirect_url: roomPath(room) })
    })
    router.get('/games/active', (_req, res) => {
      const open = world.rooms.filter(isOpen)
      const games: ActiveGames = {
        tictactoe: open
          .filter(({ game_type }) => game_type === 'tictactoe')
          .map(({ id, code, host_id, player_ids, mode, pot }) => ({
            id,
            code,
            host_username: nameOf(host_id),
            mode,
            player_o_username: nameOf(player_ids[1]) || null,
            pot_coins: mode === 'coins' ? pot : 0,
            pot_fires: mode === 'fires' ? pot : 0,
          })),
        bingo: open
          .filter(({ game_type }) => game_type === 'bingo')
          .map(({ id, name, code, host_id, player_ids, max_players, pot }) => ({
            id,
            name,
            code,
            host_username: nameOf(host_id),
            current_players: player_ids.length,
            max_players,
            total_pot: pot,
          })),
      }
      res.json(games)
    })

    router.get('/bingo/v2/active-rooms', (req, res) => {
      const rooms = roomsOf(backend.userOf(req).id)
        .filter(({ game_type }) => game_type === 'bingo')
        .map(({ code, status }) => ({ code, status }))
      res.json({ rooms } satisfies { rooms: ActiveRoom[] })
    })
    router.get('/bingo/v2/rooms/:code/grace', (req, res) => {
      const user = backend.userOf(req)
      const room = roomsOf(user.id).find(({ code }) => code === req.params.code)
      if (!room) return refuse(404, 'Sala no encontrada')
      const leftAt = room.left_at[user.id]
      const endsAt = leftAt === undefined ? 0 : leftAt + GRACE_MS
      const isActive = endsAt > Date.now()
      res.json({
        active: isActive,
        expiresAt: isActive ? new Date(endsAt).toISOString() : null,
        serverNow: new Date().toISOString(),
        status: room.status,
      } satisfies BingoGrace)
    })

    router.get('/gran-tarvo-offers/lobby', (_req, res) => {
      const paused = world.offerTerms.filter(({ is_active }) => !is_active).map(({ id }) => id)
      res.json({ offers: world.offers.filter(({ id }) => !paused.includes(id)) })
    })
    router.get('/transport/requests', (req, res) => {
      const user = backend.userOf(req)
      if (req.query.kind === 'ride') {
        const requests = world.rides.filter(
          ({ kind, requester_user_id }) => kind === 'ride' && requester_user_id === user.id,
        )
        res.json({ requests })
        return
      }
      const isDriver = user.roles.some((role) => ['transportista', 'admin', 'mavo'].includes(role))
      if (!isDriver) return refuse(403, 'Solo para conductores')
      res.json({ requests: world.rides.filter(({ status }) => status === 'open') })
    })
  },
}
