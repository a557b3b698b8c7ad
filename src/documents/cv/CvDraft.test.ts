/*
 * Checks when the draft saves, in what order, and how it merges with what another device stored.
 * Fake timers drive both the five-second autosave and the clock by which the draft measures a
 * pause. The back end is a pair of lists made by `open`: `sent` records the calls in order, and
 * `waiting` holds their promises open until the test calls `answer`. A save that a test leaves
 * unanswered therefore blocks the ones queued behind it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { contentOf, DEFAULT_CV_STYLE } from '../cvRecords'
import { CvDraft } from './CvDraft'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const stored = (profile: string) => contentOf({ id: 1, cv_data: { profile } })
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** A draft with a back end that answers when the test tells it to. */
function open() {
  const sent: string[] = []
  const waiting: ((isTaken: boolean) => void)[] = []
  const send = (what: string) =>
    new Promise<void>((resolve, reject) => {
      sent.push(what)
      waiting.push((isTaken) => (isTaken ? resolve() : reject(new Error('refused'))))
    })
  // `read` returns this same object, so a test plays the other device by assigning to its
  // `cv_data`.
  const elsewhere = { ...stored('a') }
  const read = vi.fn(async () => elsewhere)
  const draft = new CvDraft(stored('a'), {
    read,
    save: ({ cv_data, style_config }) => send(`save ${cv_data.profile} ${style_config.fontSize}`),
    autosave: ({ profile }) => send(`autosave ${profile}`),
  })
  return {
    draft,
    elsewhere,
    read,
    sent,
    type: (profile: string) => draft.edit((data) => ({ ...data, profile })),
    // Settles the oldest open call, so one must be waiting. The `pass(0)` then lets the promise
    // callbacks run, which mark the content as saved and start the next save in the queue.
    answer: (isTaken = true) => {
      waiting.shift()!(isTaken)
      return pass(0)
    },
  }
}

test('one autosave follows five seconds after the last key', async () => {
  const { draft, sent, type, answer } = open()
  for (const text of ['b', 'c', 'd']) {
    type(text)
    // One millisecond short of the autosave: each key restarts the timer, so about 15 seconds go
    // by without a save.
    await pass(4999)
  }
  expect(sent).toEqual([])
  await pass(1)
  await answer()
  expect(sent).toEqual(['autosave d'])
  expect(draft.current()).toMatchObject({ isUnsaved: false, savedAt: expect.any(Date) })
})

test('saves wait for each other, and text typed during one stays unsaved', async () => {
  const { draft, sent, type, answer } = open()
  type('b')
  await pass(5000)
  type('c')
  // This save queues behind the open autosave and reads the content only at its turn.
  void draft.save()
  await pass(0)
  expect(sent).toEqual(['autosave b'])
  await answer()
  expect(sent).toEqual(['autosave b', 'save c 11pt'])
  type('d')
  await answer()
  draft.receive(stored('c'))
  expect(draft.current()).toMatchObject({ isUnsaved: true, content: stored('d') })
})

test('a new style stays unsaved through an autosave, and is sent on closing', async () => {
  const { draft, sent, answer } = open()
  draft.restyle({ ...DEFAULT_CV_STYLE, fontSize: '12pt' })
  await pass(5000)
  await answer()
  expect(draft.current().isUnsaved).toBe(true)
  void draft.close()
  await pass(0)
  await answer()
  expect(sent).toEqual(['autosave a', 'save a 12pt'])
  expect(draft.current().isUnsaved).toBe(false)
})

test('a refused save keeps the text, and a closed editor saves no more by itself', async () => {
  const { draft, sent, type, answer } = open()
  type('b')
  const closing = draft.close().catch(() => 'failed')
  await pass(0)
  await answer(false)
  // Long enough for twelve autosaves, had closing left the timer running.
  await pass(60_000)
  expect([await closing, ...sent]).toEqual(['failed', 'save b 11pt'])
  expect(draft.current()).toMatchObject({ isUnsaved: true, content: stored('b') })

  draft.discard()
  draft.receive(stored('from another phone'))
  expect(draft.current()).toMatchObject({ isUnsaved: false, content: stored('from another phone') })
})

test.each([
  ['at once', 0],
  ['at the second try', 1],
])('what another phone has saved, read %s, outlasts the next edit here', async (_, failures) => {
  const { draft, elsewhere, read, sent, type, answer } = open()
  type('b')
  await pass(5000)
  await answer()
  elsewhere.cv_data = { profile: 'b', personal: { photo: 'taken there' } }
  // More than the 20 seconds after which the next edit reads the stored CV first.
  await pass(30_000)
  // After a failed read the draft counts as still away, so the autosave reads again before it
  // sends.
  if (failures > 0) read.mockRejectedValueOnce(new Error('no answer'))
  type('c')
  draft.edit((data) => ({ ...data, personal: { ...data.personal, full_name: 'Ana' } }))
  await pass(5000)
  expect(sent).toEqual(['autosave b', 'autosave c'])
  expect(draft.current().content.cv_data).toEqual({
    profile: 'c',
    personal: { photo: 'taken there', full_name: 'Ana' },
  })
})

test('a photo added on the phone is in the PDF that the computer makes next', async () => {
  const { draft, elsewhere, sent } = open()
  elsewhere.cv_data = { profile: 'with photo' }
  await pass(30_000)
  void draft.save()
  await pass(0)
  expect(sent).toEqual(['save with photo 11pt'])
})
