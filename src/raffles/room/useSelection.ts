import { useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { countOf } from '@/core/format'
import { rowsOf, asNumber, record } from '@/core/kept'
import {
  HttpFailure,
  isOutcomeUnknown,
  showFailure,
  statusOf,
  wasTurnedAway,
} from '@/core/net/failures'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { toast } from '@/ui/overlays/toast'
import { RAFFLE_LIMITS, RAFFLE_TEXTS } from '../constants'
import { roomApi } from './roomApi'
import { useLeaveSoon } from './useLeaveSoon'
import type { Room } from './useRaffleRoom'
import { useReservations } from './useReservations'

const MOST = RAFFLE_LIMITS.MAX_NUMBERS_PER_USER
/** One toast follows a reservation from its first number to its end. */
export const RUN = { id: 'raffle-reservation' }
const NOT_RESERVED = {
  refused: RAFFLE_TEXTS.ERRORS.NUMBER_UNAVAILABLE,
  otherwise: 'Error al reservar números',
}

const isRaffleGone = (error: unknown) =>
  error instanceof HttpFailure && (error.status === 404 || error.body?.code === 'NOT_FOUND')

async function reserveEach(code: string, numbers: number[]) {
  const run = {
    reserved: [] as number[],
    refused: [] as number[],
    unanswered: [] as number[],
    isGone: false,
  }
  for (const idx of numbers) {
    try {
      await roomApi.reserveRaffleNumber(code, idx)
      run.reserved.push(idx)
    } catch (error) {
      if (isRaffleGone(error)) return { ...run, isGone: true }
      showFailure(error, NOT_RESERVED)
      if (statusOf(error) === 401) break
      if (isOutcomeUnknown(error)) run.unanswered.push(idx)
      // "Too many requests" isn't a refusal of this number, which may still be held.
      else if (!wasTurnedAway(error)) run.refused.push(idx)
    }
  }
  return run
}

function tellOutcome(reserved: number[], failed: number[]): void {
  if (reserved.length === 0) toast.error('No se pudo reservar ningún número', RUN)
  else if (failed.length === 0) {
    toast.success(countOf(reserved.length, 'número reservado', 'números reservados'), RUN)
  } else {
    const which = `${countOf(failed.length, 'número')}: ${failed.join(', ')}`
    toast.error(`No se pudieron reservar ${which}`, { ...RUN, duration: 5000 })
  }
}

/** The picked numbers of each visit to the page: only Back leads to the same visit again. */
const pickedIn = new Map<string, number[]>()

/** The numbers that the viewer picks, until they are reserved or given back. */
export function useSelection(
  { raffle: { code, status }, taken }: Room,
  { refresh, onReserved }: { refresh: () => void; onReserved: (numbers: number[]) => void },
) {
  const leaveSoon = useLeaveSoon()
  // The picks are kept over a reload: a host who sells by hand reads in a chat which numbers are
  // wanted, and a cheap phone drops this page meanwhile.
  const before = useWorkFromBefore(
    `picks:${code}`,
    record({ picked: rowsOf(asNumber) }),
    A_VISIT_MS,
  )
  const visit = useLocation().key
  const [picked, setPicked] = useState(() =>
    (before?.picked ?? pickedIn.get(visit) ?? []).filter((idx) => !taken.has(idx)),
  )
  useKeptWork(`picks:${code}`, picked.length > 0 ? { picked } : null)
  useEffect(() => void pickedIn.set(visit, picked), [visit, picked])
  const [isReserving, setIsReserving] = useState(false)
  const [reservedAt, setReservedAt] = useState(Date.now)
  // A ref, as a second press can come before the next render.
  const isRunning = useRef(false)
  const hasLeft = useRef(false)
  useEffect(() => {
    hasLeft.current = false
    return () => void (hasLeft.current = true)
  }, [])
  const reservations = useReservations(code, refresh)
  const selectedNumbers = status === 'active' ? picked : []
  const clear = () => setPicked([])

  /** Called only for free numbers and the viewer's own. */
  const toggle = (idx: number) => {
    if (taken.get(idx) === 'sold') toast('Ya compraste este número', { icon: '✅' })
    else if (picked.includes(idx)) setPicked(picked.filter((other) => other !== idx))
    else if (picked.length >= MOST) toast.error(`Máximo ${MOST} números por compra`)
    else setPicked([...picked, idx])
  }

  const leaveVanished = () => {
    toast.error('Esta rifa no existe o fue eliminada')
    leaveSoon(2000)
  }

  /**
   * Reserves numbers one by one and gives those that were refused. `lost` ones are shown in the
   * bill too: their buyer may have paid for them at the bank.
   */
  const reserve = async (
    numbers = selectedNumbers,
    lost: number[] = [],
  ): Promise<number[] | void> => {
    if (isRunning.current) return
    if (numbers.length === 0) return void toast.error('Selecciona al menos un número')
    isRunning.current = true
    setIsReserving(true)
    toast.loading(`Reservando ${countOf(numbers.length, 'número')}...`, RUN)
    await reservations.keep(numbers)
    setReservedAt(Date.now())
    const { reserved, refused, unanswered, isGone } = await reserveEach(code, numbers)
    // The release ends with a read of the raffle, which also shows the new reservations.
    await reservations.release(unanswered)
    isRunning.current = false
    setIsReserving(false)
    if (hasLeft.current) {
      toast.dismiss(RUN.id)
      return void reservations.release(reserved)
    }
    if (isGone) {
      toast.error('Esta rifa ya no existe o fue eliminada', RUN)
      return leaveVanished()
    }
    // Numbers without an answer stay picked; only refused ones are dropped.
    setPicked(numbers.filter((idx) => reserved.includes(idx) || unanswered.includes(idx)))
    tellOutcome(
      reserved,
      numbers.filter((idx) => !reserved.includes(idx)),
    )
    const shown = numbers.filter((idx) => reserved.includes(idx) || lost.includes(idx))
    if (shown.length > 0) onReserved(shown)
    return refused
  }

  const giveBack = (numbers: number[]) => {
    clear()
    void reservations.release(numbers)
  }

  return {
    selectedNumbers,
    isReserving,
    /** When the last run began, in ms: that is when its first number was reserved. */
    reservedAt,
    toggle,
    clear,
    reserve,
    renew: reservations.renew,
    giveBack,
    leaveVanished,
  }
}
export type Selection = ReturnType<typeof useSelection>
