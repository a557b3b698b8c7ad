import { rowsOf, record, type Shape, asText } from '@/core/kept'
import { statusOf } from '@/core/net/failures'
import { randomId } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'

interface Kept<Result> {
  id: string
  result: Result
}

/**
 * The results of one kind of game. Each is on the device before it is sent, until the back end has
 * heard or refused it: whoever closes the page without signal has still won.
 */
export function keptResults<Result>(
  name: string,
  shape: Shape<Result>,
  /** Goes on until it is heard. `isRepeated`: an earlier visit may have sent it already. */
  send: (result: Result, isRepeated: boolean) => Promise<void>,
) {
  const draft = () =>
    privateDraft(
      `game-results:${name}`,
      rowsOf(record<Kept<Result>>({ id: asText, result: shape })),
    )
  const underWay = new Set<string>()

  const deliver = async ({ id, result }: Kept<Result>, isRepeated: boolean) => {
    // It stays its player's, whoever plays here by the time that it is heard.
    const own = draft()
    const drop = () => {
      const rest = (own.read() ?? []).filter((one) => one.id !== id)
      own.write(rest.length > 0 ? rest : null)
    }
    underWay.add(id)
    try {
      await send(result, isRepeated)
      drop()
    } catch (refusal) {
      // Signed in again, or with the application brought up to date, its player still has it.
      if ([401, 426].includes(statusOf(refusal) ?? 0)) return
      drop()
      throw refusal
    } finally {
      underWay.delete(id)
    }
  }

  return {
    /** Throws the back end's refusal. */
    send: (result: Result): Promise<void> => {
      const kept = { id: randomId(), result }
      draft().write([...(draft().read() ?? []), kept])
      return deliver(kept, false)
    },
    /** What an earlier visit couldn't deliver. */
    sendLeft: (): void => {
      const left = (draft().read() ?? []).filter(({ id }) => !underWay.has(id))
      for (const kept of left) deliver(kept, true).catch(() => undefined)
    },
  }
}
