/*
 * Reports the Android app's versions, searches places and broadcasts how many people are online.
 */
import type { AppVersionInfo } from '@/core/net/http'
import type { Family } from '../server/backend.ts'
import { findPlaces } from '../transport/places.ts'

/** Calls about the platform itself. */
export const platform: Family = {
  routes(router) {
    router.get('/app/android/latest', (_req, res) => {
      res.json({
        minVersion: '1.0.0',
        latestVersion: '1.0.0',
        downloadUrl: '',
      } satisfies AppVersionInfo)
    })
    router.get('/locations/search', (req, res) => {
      const { q } = req.query
      // A repeated q arrives as an array, not a string, and gives an empty list.
      res.json({ results: typeof q === 'string' ? findPlaces(q) : [] })
    })
  },
  socket(socket, _user, backend) {
    // One client's ping or disconnection refreshes the count for everybody.
    const tell = () => backend.emitToAll('presence:stats', { onlineNow: backend.onlineNow() })
    socket.on('presence:ping', tell)
    socket.on('disconnect', tell)
  },
}
