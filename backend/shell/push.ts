import { createECDH } from 'node:crypto'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'

export interface PushState {
  /** With what the browsers make their subscriptions; nothing is ever sent from here. */
  vapidPublicKey: string
  /** Devices that asked for notifications: by token, or by the endpoint of a subscription. */
  pushDevices: {
    id: string
    user_id: string
    kind: 'android' | 'web' | 'webpush'
    /** Of the session in which it asked: they end together. */
    token: string | undefined
  }[]
  /** What users had sent to themselves while their page was hidden. */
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
    /** A device belongs to whoever registered it last. */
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
