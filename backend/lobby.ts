import type { Family } from './backend.ts'

export interface LobbyState {}

export const lobbyState = (): LobbyState => ({})

/** What is going on now: open rooms, rides, offers. */
export const lobby: Family = {
  routes(router, backend) {
    router.get('/transport/requests', (req, res) => {
      backend.userOf(req)
      res.json({ requests: [] })
    })
    router.get('/bingo/v2/active-rooms', (req, res) => {
      backend.userOf(req)
      res.json({ rooms: [] })
    })
  },
}
