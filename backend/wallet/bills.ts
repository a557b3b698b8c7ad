import type { Request } from 'express'
import type { Backend } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS } from '../server/storeDays.ts'
import { checkStoreLevel } from '../server/storeLevel.ts'
import type { StoredUser, World } from '../server/world.ts'

/** Fires that somebody asks for by a link. */
export interface Bill {
  id: string
  total_fires: number
  expires_at: number
  payer_id: string | null
}

/** Late enough for the seed's bills to stay valid. */
export const seededExpiry = () => Date.now() + 30 * DAY_MS

export const hasExpired = ({ expires_at }: Bill) => expires_at <= Date.now()

export function payerOf(backend: Backend, req: Request): StoredUser {
  if (!req.headers.authorization) return refuse(401, 'Inicia sesión para pagar con Fuegos')
  const payer = backend.userOf(req)
  // Checked first, as paying for a ride begins with giving back the held fare.
  checkStoreLevel(backend.world, payer, 'wallet')
  return payer
}

/** Whether the caller has paid the bill; undefined for visitors. */
export function isPayer(backend: Backend, req: Request, { payer_id }: Bill): boolean | undefined {
  const visitor = backend.visitorOf(req)
  return visitor && payer_id === visitor.id
}

/** Whether a bill is still to be paid. False if this payer has paid it already, as after a lost answer. */
export function isDue(bill: Bill, payer: StoredUser, available = payer.fires_balance): boolean {
  if (bill.payer_id === payer.id) return false
  if (bill.payer_id) return refuse(409, 'Otra persona ya hizo este pago')
  if (hasExpired(bill)) return refuse(410, 'Este pago ha expirado')
  return available >= bill.total_fires || refuse(400, 'Saldo de fuegos insuficiente')
}

export function collect(world: World, payer: StoredUser, bill: Bill, what: string): void {
  move(world, payer, 'fires', -bill.total_fires, 'transfer_out', what)
  bill.payer_id = payer.id
}
