import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'

test('nobody writes to a store that takes no messages', async () => {
  const { call } = await ownBackend()
  const write = () =>
    call('maria', `POST /store/messaging/${STORES.espiga.id}/customer/messages`, {
      message: 'Hola',
    })
  const setMessaging = (enabled: boolean) =>
    call('luis', `PATCH /store/${STORES.espiga.id}/settings`, {
      settings_patch: { messaging: { enabled, notify_roles: ['owner'] } },
    })
  await setMessaging(false)
  expect(await write()).toMatchObject({ refused: 409 })
  await setMessaging(true)
  expect(await write()).toHaveProperty('conversation')
})
