/*
 * Gives the host three ways to end a raffle: draw the winner, force the close or cancel with
 * refunds. Drawing and cancelling first ask in a browser dialog that lists the effects. Draw and
 * close share finish, which can recover from a lost answer by looking at the raffle itself. Each
 * action is handed out as a start function with a running flag for its button.
 */
import { countOf } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { CANCELLATION, refundTexts } from '../cards/refunds'
import { readsOfRaffle } from '../roomQueries'
import { findWithStatus, useCancelRaffle } from '../writes'
import { useLeaveSoon } from './useLeaveSoon'
import type { Room } from './useRaffleRoom'

interface EndingAnswer {
  success?: boolean
  message?: string
  winner?: { number?: number | null }
}

/**
 * Adds the line about no way back itself, so callers pass only their own effects.
 */
const agreesTo = (question: string, ...effects: string[]) =>
  window.confirm(
    [
      question,
      '',
      'Esto hará lo siguiente:',
      ...[...effects, 'No se podrá revertir esta acción'].map((effect) => `• ${effect}`),
      '',
      '¿Deseas continuar?',
    ].join('\n'),
  )

/** After a lost answer, the raffle itself tells whether it was drawn. */
const finish = (code: string, how: 'draw-winner' | 'finish-debug') =>
  orFoundInPlace(
    http.post<EndingAnswer | null>(apiPath`/api/raffles/v2/${code}/${how}`),
    async () => {
      // Only a raffle found as finished counts as drawn; otherwise null says that nothing was
      // found.
      const found = await findWithStatus(code, 'finished')
      if (!found) return null
      // The winner's record comes first, then the raffle's own field. The object built below
      // imitates a normal answer, and its success flag lets it pass the check in close.
      const number = found.winner?.winningNumber ?? found.raffle.winnerNumber
      return { success: true, winner: { number } }
    },
  )

export function useEndings({ raffle, pendingRequests }: Room) {
  const { code } = raffle
  const leaveSoon = useLeaveSoon()
  const refreshes = readsOfRaffle(code)

  const draw = useWrite({
    send: () => finish(code, 'draw-winner'),
    refreshes,
    movesMoney: true,
    success: '¡Ganador elegido exitosamente! 🎉',
    failure: 'Error al elegir ganador',
    onSuccess(answer) {
      const number = answer?.winner?.number
      // The draw still counts as done without a number; there is just no second toast.
      if (!number) return
      // Comes a second after the answer, so it doesn't compete with the write's own success
      // message, and stays for five.
      setTimeout(() => toast.success(`Número ganador: ${number}`, { duration: 5000 }), 1000)
    },
  })
  const close = useWrite({
    async send() {
      const answer = await finish(code, 'finish-debug')
      // An answer that arrives but doesn't report success is turned into an error here, so the
      // write counts as failed. A null answer fails the same way.
      if (answer?.success !== true) throw new Error(answer?.message)
    },
    refreshes,
    success: 'Rifa finalizada',
    failure: 'Error al forzar cierre',
  })
  const cancel = useCancelRaffle(code, 'Error al cancelar la rifa')

  const askAndDraw = () => {
    // Numbers whose buyers may be paying at this moment. With open requests the back end refuses
    // the draw anyway.
    const held = pendingRequests ? 0 : raffle.numbersReserved
    // The question line and effects are fixed except for the held numbers: with 3 held and no open
    // requests one more line names them, otherwise it is left out.
    const isAgreed = agreesTo(
      '🎯 ¿Deseas elegir el ganador ahora?',
      'Se elegirá un ganador al azar de todos los números vendidos',
      // A buyer who is paying at the bank gets nothing for it if the draw comes now. In some
      // minutes the number may take part.
      ...(held > 0
        ? [`No entra lo que alguien puede estar pagando ahora: ${countOf(held, 'número')}`]
        : []),
      'Se distribuirán los premios automáticamente',
      'La rifa quedará marcada como FINALIZADA',
    )
    if (isAgreed) void draw.run()
  }
  const askAndCancel = async () => {
    // The pair holds the refund effects to list in the question and the text for the toast
    // afterwards.
    const [refunds, done] = refundTexts(raffle).room
    const isAgreed = agreesTo(
      '⚠️ ¿Estás seguro de cancelar esta rifa?',
      ...refunds,
      'La rifa quedará marcada como CANCELADA',
    )
    // A refusal stops before any request is sent. If the cancelling fails, there is no toast and
    // the host stays on the page.
    if (!isAgreed || !(await cancel.run())) return
    toast.success(done, CANCELLATION)
    // Two seconds leave time to read the toast before the list of raffles opens.
    leaveSoon(2000)
  }

  return {
    draw: { start: askAndDraw, isRunning: draw.isRunning },
    close: { start: () => void close.run(), isRunning: close.isRunning },
    cancel: { start: () => void askAndCancel(), isRunning: cancel.isRunning },
  }
}
