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

/** Movements of Fires after which nothing is still due to the account. */
const PASSING = ['welcome_bonus', 'admin_grant', 'transfer_in', 'transfer_out']

/** Whether something bought may still come: an order, a prize, Fires to be approved. */
async function mayAwait(token: string, id: string): Promise<boolean> {
  if (readStored(draftKey('kept:awaited-purchases', id))) return true
  const read = <T>(path: string) => answerOf<T>(callAs(token, 'GET', path))
  const movements = apiPath`/api/profile/${id}/transactions`
  const [{ transactions = [] }, { orders = [] }, { raffles = [] }] = await Promise.all([
    read<{ transactions?: { type: string }[] }>(`${movements}?currency=fires&limit=25&offset=0`),
    read<{ orders?: unknown[] }>('/api/store/order/my?limit=1'),
    // A raffle number that was paid at the bank, or with Coins, has no movement of Fires.
    read<{ raffles?: unknown[] }>('/api/raffles/v2/user/participated-raffles'),
  ])
  const hasBought = orders.length > 0 || raffles.length > 0
  return hasBought || transactions.some(({ type }) => !PASSING.includes(type))
}

/**
 * Takes the Telegram from the account that it opened until now, if that one is empty, and gives
 * that account's name.
 */
async function takeFromEmptyAccount(initData: string): Promise<string> {
  const { token, user } = await answerOf<SignInAnswer>(
    // `http` can't do this: it speaks for the present session.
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
  // Without Telegram, this device's list may be the only way into that account.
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
 * Links the Telegram in which the page runs. A user who had signed in with it before has a second,
 * empty account: that one gives the Telegram up, and its name is returned.
 */
export async function linkThisTelegram(userId: string): Promise<string | undefined> {
  const app = telegramWebApp()!
  const initData = app.initData!
  const link = () =>
    http.post(apiPath`/api/profile/${userId}/link-telegram-manual`, {
      tg_id: telegramId(app),
      // Proves that the Telegram is the user's own: the number alone doesn't.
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
