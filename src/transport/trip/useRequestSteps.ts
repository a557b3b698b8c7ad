import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { readAsDataUrl } from '@/core/files/imageFiles'
import { isOutcomeUnknown, statusOf, wasTurnedAway } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { readPosition } from '@/core/places/devicePosition'
import { useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { transportOperations } from '../operations'
import { transportQueries } from '../queries'
import { REQUESTS } from '../readRequests'
import type { PositionReport, TransportRequest, TransportStatus } from '../records'
import { questionBefore } from './questions'
import { tellLateAcceptance } from './tellLateAcceptance'
import { useLivePositions } from './useLivePositions'
import { useUnsentPhotos } from './useUnsentPhotos'
import { reportOf } from './watchPosition'

const STEPS = {
  accept: { leadsTo: 'accepted', failure: 'No se pudo aceptar la solicitud' },
  arrive: { leadsTo: 'arrived_at_store', failure: 'No se pudo registrar la llegada' },
  pickup: { leadsTo: 'picked_up', failure: 'No se pudo registrar la recogida' },
  deliver: { leadsTo: 'delivered_pending', failure: 'No se pudo marcar como entregada' },
  confirm: { leadsTo: 'completed', failure: 'No se pudo confirmar' },
  cancel: { leadsTo: 'cancelled', failure: 'No se pudo cancelar la solicitud' },
} satisfies Record<string, { leadsTo: TransportStatus; failure: string }>

export type Step = keyof typeof STEPS
type OnTaken = (step: Step, request: TransportRequest) => unknown

const HAS_MOVED_ON = 409
/** Short, because the user waits for it, and the question about access may stay unanswered. */
const POSITION_MS = 6000

async function ownPosition(): Promise<PositionReport | null> {
  const { coords } = await readPosition(
    { maximumAge: 10_000, timeout: POSITION_MS, answersWithin: POSITION_MS },
    { otherwise: '' },
  )
  return coords ? reportOf(coords) : null
}

/** Photos are evidence, so they are sent as they were taken. */
async function send(step: Step, id: string, photo?: File) {
  const data = photo && (await readAsDataUrl(photo))
  if (step === 'pickup') return transportOperations.pickup(id, data ?? '')
  return step === 'deliver' ? transportOperations.deliver(id, data) : transportOperations[step](id)
}

function useStep(step: Step, onTaken?: OnTaken) {
  const queryClient = useQueryClient()
  const userId = useAuth().user?.id
  const { leadsTo, failure } = STEPS[step]
  const { photos: unsentPhotos, keepPhoto } = useUnsentPhotos(step)

  const findTaken = async (id: string) => {
    const now = await readNow(transportQueries.request(id))
    // The passenger may have confirmed the arrival before this phone is online again.
    const isTaken = now?.status === leadsTo || (step === 'deliver' && now?.status === 'completed')
    return isTaken && (step !== 'accept' || now.driver_user_id === userId) && now
  }

  const write = useWrite({
    rowOf: ({ request }) => request.id,
    send: ({ request: { id }, photo }: { request: TransportRequest; photo?: File }) =>
      orFoundInPlace(send(step, id, photo), () => findTaken(id)),
    refreshes: [REQUESTS],
    movesMoney: step === 'confirm' || step === 'cancel',
    failure,
    onSuccess: (answer, { request }) => {
      keepPhoto(request.id)
      const assumed = step === 'accept' ? { status: leadsTo, driver_user_id: userId } : null
      const news = answer ?? assumed
      // The lists show the new status at once: read on a weak signal, they offer the same step again.
      queryClient.setQueriesData<unknown>({ queryKey: REQUESTS }, (rows: unknown) =>
        Array.isArray(rows)
          ? rows.map((row: TransportRequest) => (row.id === request.id ? { ...row, ...news } : row))
          : undefined,
      )
      onTaken?.(step, { ...request, ...news })
    },
    onFailure: (error, { request, photo }) => {
      const mayWorkLater = isOutcomeUnknown(error) || wasTurnedAway(error)
      keepPhoto(request.id, mayWorkLater ? photo : undefined)
      if (statusOf(error) === HAS_MOVED_ON) readAgain([REQUESTS])
      if (step === 'accept') tellLateAcceptance(error, () => findTaken(request.id))
    },
  })
  return { ...write, unsentPhotos }
}

/** The steps of a request's life. Each says its own failure, and reads the lists again. */
export function useRequestSteps(onTaken?: OnTaken) {
  const writes = {
    accept: useStep('accept', onTaken),
    arrive: useStep('arrive', onTaken),
    pickup: useStep('pickup', onTaken),
    deliver: useStep('deliver', onTaken),
    confirm: useStep('confirm', onTaken),
    cancel: useStep('cancel', onTaken),
  }
  const positionsOf = useLivePositions()
  const [locating, setLocating] = useState<string | null>(null)
  const running = (Object.keys(STEPS) as Step[]).find((step) => writes[step].isRunning)

  const take = async (step: Step, request: TransportRequest, photo?: File) => {
    let { driver } = positionsOf(request)
    let arrival: PositionReport | null = null
    if (step === 'deliver' && request.kind === 'ride') {
      // Asked of the device, because the request's own position is as old as its last read.
      setLocating(request.id)
      driver = arrival = await ownPosition()
      setLocating(null)
    }
    const question = questionBefore(step, request, driver)
    if (question && !window.confirm(question)) return
    // Sent with the arrival, because it decides what the passenger is asked, and a phone
    // reports nothing while another application is open.
    if (arrival) void transportOperations.reportPosition(request.id, arrival).catch(() => null)
    void writes[step].run({ request, photo })
  }
  return {
    running,
    isBusy: locating !== null || running !== undefined,
    isTaking: ({ id }: { id: string }) =>
      id === locating || Object.values(writes).some(({ isRunningFor }) => isRunningFor(id)),
    /**
     * The photo of a step that failed: the next press sends it again. Each step has its own,
     * since a pickup may have arrived after all.
     */
    unsentPhoto: ({ id, status }: TransportRequest) =>
      writes[status === 'picked_up' ? 'deliver' : 'pickup'].unsentPhotos[id],
    take: (...step: Parameters<typeof take>) => void take(...step),
  }
}

export type RequestSteps = ReturnType<typeof useRequestSteps>
