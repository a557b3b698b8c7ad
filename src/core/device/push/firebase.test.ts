/*
 * Checks how registerWithFirebase turns a token and the back end's answer into a result, with
 * Firebase's library mocked and http.post spied on. Each row of the table gives a token, the
 * failure of the post if there is one, and the result expected.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { registerWithFirebase } from './firebase'

/**
 * vi.mock is lifted above the imports and its factory uses getToken, so this must be hoisted as
 * well.
 */
const getToken = vi.hoisted(() => vi.fn<() => Promise<string>>())
vi.mock('@firebase/app', () => ({ initializeApp: () => ({}) }))
vi.mock('@firebase/messaging', () => ({ getMessaging: () => ({}), getToken, onMessage: vi.fn() }))

/**
 * Left without a status, it stands for a call that got no answer.
 */
const refusal = (status?: number) => new HttpFailure('POST', '/api/push/register-token', status)

test.each([
  ['the back end takes the token', 'token', undefined, { ok: true, channel: 'fcm' }],
  ['there is no token', '', undefined, { ok: false, reason: 'no_token' }],
  ['push is off', 'token', refusal(404), { ok: false, reason: 'backend_push_disabled' }],
  ['the session is over', 'token', refusal(401), { ok: false, reason: 'not_authenticated' }],
  ['no answer comes', 'token', refusal(), { ok: false, reason: 'backend_error' }],
])('says so when %s', async (_case, token, failure, result) => {
  getToken.mockResolvedValue(token)
  const post = vi.spyOn(http, 'post')
  if (failure) post.mockRejectedValue(failure)
  else post.mockResolvedValue({})
  const worker = { postMessage: vi.fn<(message: unknown) => void>() }

  const registration = { active: worker } as unknown as ServiceWorkerRegistration
  expect(await registerWithFirebase(registration)).toEqual(result)
  // Holds for the refused rows too: the worker is sent its settings before the token is asked for.
  expect(worker.postMessage.mock.lastCall?.[0]).toMatchObject({ type: 'INIT_FIREBASE' })
})
