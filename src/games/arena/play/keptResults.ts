import { rowsOf, record, type Shape, asText } from '@/core/kept'
import { statusOf } from '@/core/net/failures'
import { randomId } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'

interface Kept<Result> {
  id: string
  result: Result
}

/**
 * The results of one kind of game. Each is stored on the device before it is sent, until the back
 * end has accepted or refused it. A player who closes the page without a connection has still won.
 */
export function keptResults<Result>(
  name: string,
  shape: Shape<Result>,
  /**
   * Sends until the back end answers. `isRepeated` means that an earlier visit may have sent the
   * result already.
   */
  send: (result: Result, isRepeated: boolean) => Promise<void>,
) {
  const draft = () =>
    privateDraft(
      `kept:game-results:${name}`,
      rowsOf(record<Kept<Result>>({ id: asText, result: shape })),
    )
  const underWay = new Set<string>()

  const deliver = async ({ id, result }: Kept<Result>, isRepeated: boolean) => {
    // Fixed now: another user may be signed in when the answer comes.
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
      // The result stays when the session has ended or the application is outdated: it is sent
      // after that is solved.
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
    /** Sends the results that an earlier visit couldn't send. */
    sendLeft: (): void => {
      const left = (draft().read() ?? []).filter(({ id }) => !underWay.has(id))
      for (const kept of left) deliver(kept, true).catch(() => undefined)
    },
  }
}
