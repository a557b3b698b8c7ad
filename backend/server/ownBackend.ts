import type { AddressInfo } from 'node:net'
import { afterAll, beforeEach } from 'vitest'
import { families } from '../families.ts'
import { Backend } from './backend.ts'
import type { PersonName } from './people.ts'

/** A back end for the tests of one file, reset before each test, and a function that calls it as somebody. */
export async function ownBackend() {
  const backend = new Backend(families)
  const { port } = (await backend.listen(0)).address() as AddressInfo
  beforeEach(() => backend.reset())
  afterAll(() => backend.close())

  /**
   * Calls as a person, or with `null` as a visitor: call('maria', 'POST /store/order/create', {…}).
   * Gives the answer's body, with its status as `refused` if the call was refused.
   */
  async function call(who: PersonName | null, request: string, body?: object): Promise<any> {
    const [method, path] = request.split(' ')
    const answer = await fetch(`http://127.0.0.1:${port}/api${path}`, {
      method,
      headers: {
        ...(who && { authorization: `Bearer token-${who}` }),
        'content-type': 'application/json',
      },
      body: body && JSON.stringify(body),
    })
    return answer.ok ? answer.json() : { refused: answer.status, ...(await answer.json()) }
  }
  return { backend, world: backend.world, call }
}
