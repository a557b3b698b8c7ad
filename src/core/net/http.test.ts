/*
 * Runs the real `http` calls against a stubbed `fetch`, to check what is sent and which answers
 * count as refusals. `answerWith` sets one canned response and hands back the request that asked
 * for it. The last test uses its own stub, which withholds the answers so that polls overlap.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { downloadFile } from './downloadFile'
import { http } from './http'

// Without a factory, the module's functions become mocks that record their calls and save nothing.
vi.mock('./downloadFile')
// Outside a page, `new Request` accepts only absolute addresses, so the paths need an origin. The
// other exports stay real.
vi.mock('@/core/environment', async (original) => ({
  ...(await original<object>()),
  baseOrigin: 'http://localhost',
}))
afterEach(() => vi.unstubAllGlobals())

/** Answers the next call with this response, and resolves to the call's request. */
const answerWith = (response: Response) =>
  new Promise<Request>((resolve) =>
    vi.stubGlobal('fetch', async (request: Request) => {
      // A body can be read only once, so the test gets a copy and the request that was sent keeps
      // its own.
      resolve(request.clone())
      return response
    }),
  )

test('an upload is a form with the file under its field', async () => {
  const request = answerWith(Response.json({ url: '/uploads/a.png' }))
  const answer = await http.upload('/api/upload', { image: new File(['foto'], 'a.png') })
  expect(answer).toEqual({ url: '/uploads/a.png' })
  const file = (await (await request).formData()).get('image') as File
  expect([file.name, await file.text()]).toEqual(['a.png', 'foto'])
})

test('a deletion carries its body', async () => {
  const request = answerWith(Response.json({}))
  await http.delete('/api/account', { confirmation: 'ELIMINAR' })
  expect(await (await request).json()).toEqual({ confirmation: 'ELIMINAR' })
})

test('a download is saved byte for byte, and a refusal is not saved', async () => {
  // The stub is in place as soon as `answerWith` returns, so the promise of the request can be
  // ignored here.
  void answerWith(Response.json({ error: 'Cierre no encontrado' }, { status: 404 }))
  await expect(http.download('/api/pdf', 'cierre.pdf')).rejects.toMatchObject({
    body: { error: 'Cierre no encontrado' },
  })
  expect(downloadFile).not.toHaveBeenCalled()

  // 0xff never occurs in UTF-8, so a detour through text would change these bytes and fail the
  // comparison.
  const bytes = new Uint8Array([0x25, 0xff, 0x00, 0xe9])
  void answerWith(new Response(bytes))
  await http.download('/api/pdf', 'cierre.pdf')
  const [file, name] = vi.mocked(downloadFile).mock.lastCall!
  expect([name, new Uint8Array(await (file as Blob).arrayBuffer())]).toEqual(['cierre.pdf', bytes])
})

test('a refusal with status 200 is a refusal, and a web page is no answer', async () => {
  const send = (response: Response, path = '/api/economy/transfer') => {
    void answerWith(response)
    return http.post(path)
  }
  // One body for each condition in `isRefusal`. The status stays 200, since the failure is built
  // from the response itself.
  for (const refusal of [{ success: false, message: 'Saldo' }, { ok: false }, { error: 'Saldo' }]) {
    await expect(send(Response.json(refusal))).rejects.toMatchObject({ status: 200, body: refusal })
  }
  await expect(send(new Response('<!doctype html>'))).rejects.toMatchObject({ status: undefined })
  // Some servers send any text as HTML: taken for no answer, the write would be sent again.
  expect(await send(new Response('OK', { headers: { 'content-type': 'text/html' } }))).toBe('OK')
  // The same body is a result under `games/` and `matchmaking/`, which `TELLS_SUCCESS` matches,
  // but a refusal for the tictactoe move below.
  const lost = { success: false, damage: 3 }
  for (const path of ['/api/games/td-planet/attack', '/api/moba/matchmaking/join']) {
    expect(await send(Response.json(lost), path)).toEqual(lost)
  }
  const move = send(Response.json(lost), '/api/tictactoe/room/115204/move')
  await expect(move, 'else the board stays closed until the turn is over').rejects.toThrow()
  // A search without a hit has an `error` beside its results, and is no refusal.
  const search = { command: 'sku', results: [], error: 'Nada' }
  // `error` makes a refusal only as the sole key; here the keys join to "command,results,error".
  expect(await send(Response.json(search))).toEqual(search)
})

test("a poll that never gets its answer doesn't delay the next ones", async () => {
  const asked: (string | null)[] = []
  const answers: (() => void)[] = []
  vi.stubGlobal('fetch', ({ headers }: Request) => {
    asked.push(headers.get('cache-control'))
    return new Promise<Response>((resolve) => answers.push(() => resolve(Response.json([]))))
  })
  const poll = () => http.get('/api/orders', { isPolled: true })
  const answer = async (reads: Promise<unknown>[]) => {
    // `send` awaits other steps before it reaches `fetch`, so the calls arrive a little later.
    // `splice(0)` then empties the list, and the next round counts from zero.
    await vi.waitFor(() => expect(answers).toHaveLength(reads.length))
    for (const send of answers.splice(0)) send()
    await Promise.all(reads)
  }
  // The second poll finds its address in `awaited` and goes out as an ordinary read with
  // "no-cache". Once both have ended the address is free, so the third has "max-age=0" again.
  await answer([poll(), poll()])
  await answer([poll()])
  expect(asked).toEqual(['max-age=0', 'no-cache', 'max-age=0'])
})
