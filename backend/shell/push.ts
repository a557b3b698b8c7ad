import { createECDH } from 'node:crypto'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'

export interface PushState {
  /** The key with which browsers subscribe. This back end never sends anything to them. */
  vapidPublicKey: string
  /** Devices that asked for notifications, by their token or their subscription's endpoint. */
  pushDevices: {
    id: string
    user_id: string
    kind: 'android' | 'web' | 'webpush'
    /** The token of the session in which the device asked. Both end together. */
    token: string | undefined
  }[]
  /** Notifications that pages asked for while they were hidden. */
  pushes: { user_id: string; title: string; body: string; url: string }[]
}

declare module '../server/world.ts' {
  interface World extends PushState {}
}

export const pushState = (): PushState => ({
  vapidPublicKey: createECDH('prime256v1').generateKeys('base64url'),
  pushDevices: [],
  pushes: [],
})

export const push: Family = {
  state: pushState,
  routes(router, backend) {
    const { world } = backend
    /** Registers a device for its latest user alone. */
    const keep = (device: PushState['pushDevices'][number]) => {
      world.pushDevices = [...world.pushDevices.filter(({ id }) => id !== device.id), device]
    }

    router.post('/push/register-token', (req, res) => {
      const { id } = backend.userOf(req)
      const { token, device_type } = req.body
      if (!token) return refuse(400, 'Falta el token')
      const kind = device_type === 'android' ? 'android' : 'web'
      keep({ id: token, user_id: id, kind, token: backend.tokenOf(req) })
      res.json({ success: true })
    })
    router.post('/push/send', (req, res) => {
      const user = backend.userOf(req)
      const { user_id, title, body, url } = req.body
      if (user_id !== user.id) return refuse(403, 'Solo puedes notificarte a ti')
      world.pushes.push({ user_id, title, body, url })
      res.json({ success: true })
    })
    router.get('/webpush/vapid-public-key', (_req, res) => {
      res.json({ publicKey: world.vapidPublicKey })
    })
    router.post('/webpush/subscribe', (req, res) => {
      const { id } = backend.userOf(req)
      const endpoint = req.body.subscription?.endpoint
      if (!endpoint) return refuse(400, 'Suscripción inválida')
      keep({ id: endpoint, user_id: id, kind: 'webpush', token: backend.tokenOf(req) })
      res.json({ success: true })
    })
  },
}
