import { baseOrigin } from '@/core/environment'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { readStored } from '@/core/storage'
import { callAs } from './account/changeAccount'
import { saveAccount } from './account/savedAccounts'
import { normalizeUser } from './account/userFromWire'
import { draftKey } from './storedSession'
import { telegramId, telegramWebApp } from './telegram'
import type { ProfileAnswer, SignInAnswer } from './user'

async function answerOf<T>(call: Promise<Response>): Promise<T> {
  const answer = await call
  if (!answer.ok) throw new Error('No pudimos vincular tu Telegram. Intenta de nuevo.')
  return answer.json()
}

/** Fires that only came and went: nothing follows from them. */
const PASSING = ['welcome_bonus', 'admin_grant', 'transfer_in', 'transfer_out']

/** Whether something was bought there, and may still come: an order, a prize, Fires to be approved. */
async function mayAwait(token: string, id: string): Promise<boolean> {
  if (readStored(draftKey('awaited-purchases', id))) return true
  const read = <T>(path: string) => answerOf<T>(callAs(token, 'GET', path))
  const movements = apiPath`/api/profile/${id}/transactions`
  const [{ transactions = [] }, { orders = [] }, { raffles = [] }] = await Promise.all([
    read<{ transactions?: { type: string }[] }>(`${movements}?currency=fires&limit=25&offset=0`),
    read<{ orders?: unknown[] }>('/api/store/order/my?limit=1'),
    // A number paid at the bank, or with coins, moved no Fires.
    read<{ raffles?: unknown[] }>('/api/raffles/v2/user/participated-raffles'),
  ])
  const hasBought = orders.length > 0 || raffles.length > 0
  return hasBought || transactions.some(({ type }) => !PASSING.includes(type))
}

/** Gives the name of the account that this Telegram has opened until now, and opens no more. */
async function takeFromEmptyAccount(initData: string): Promise<string> {
  const { token, user } = await answerOf<SignInAnswer>(
    // Outside the shared client, which speaks for the present session.
    fetch(`${baseOrigin}/api/auth/login-telegram`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ initData }),
      credentials: 'omit',
    }),
  )
  const id = String(user.id)
  const profile = apiPath`/api/profile/${id}`
  const { email, phone, home_store_slug, stats } = await answerOf<ProfileAnswer>(
    callAs(token, 'GET', profile),
  )
  // Without Telegram, nothing else may lead into it: this device's list still does.
  saveAccount(normalizeUser(user), token)
  const hasFires = toNumber(stats?.fires_balance) > 0
  if (email || phone || home_store_slug || hasFires || (await mayAwait(token, id))) {
    throw new Error(
      `Este Telegram abre @${user.username}, que no está vacía. Entra en ella por «Cambiar de cuenta», mira si te espera algo, pasa sus Fuegos a esta y desvincula allí Telegram en «Mis Datos».`,
    )
  }
  await answerOf(callAs(token, 'POST', `${profile}/unlink-telegram`))
  return String(user.username)
}

/**
 * Links the Telegram in which the page runs. Who pressed "Telegram" before they linked it got a second,
 * empty account, which gives it up: resolves to its name.
 */
export async function linkThisTelegram(userId: string): Promise<string | undefined> {
  const app = telegramWebApp()!
  const initData = app.initData!
  const link = () =>
    http.post(apiPath`/api/profile/${userId}/link-telegram-manual`, {
      tg_id: telegramId(app),
      // The number alone proves nothing.
      initData,
    })
  try {
    await link()
  } catch (error) {
    if (statusOf(error) !== 409) throw error
    const left = await takeFromEmptyAccount(initData)
    await link()
    return left
  }
}
