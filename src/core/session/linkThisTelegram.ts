import { baseOrigin } from '@/core/environment'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { callAs } from './account/changeAccount'
import { saveAccount } from './account/savedAccounts'
import { normalizeUser } from './account/userFromWire'
import { telegramId, telegramWebApp } from './telegram'
import type { ProfileAnswer, SignInAnswer } from './user'

async function answerOf<T>(call: Promise<Response>): Promise<T> {
  const answer = await call
  if (!answer.ok) throw new Error('No pudimos vincular tu Telegram. Intenta de nuevo.')
  return answer.json()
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
  const profile = apiPath`/api/profile/${String(user.id)}`
  const { email, phone, home_store_slug, stats } = await answerOf<ProfileAnswer>(
    callAs(token, 'GET', profile),
  )
  // Without Telegram, nothing else may lead into it: this device's list still does.
  saveAccount(normalizeUser(user), token)
  if (email || phone || home_store_slug || toNumber(stats?.fires_balance) > 0) {
    throw new Error(
      `Este Telegram abre @${user.username}, que no está vacía. Entra en ella por «Cambiar de cuenta», pasa sus Fuegos a esta y desvincula allí Telegram en «Mis Datos».`,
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
