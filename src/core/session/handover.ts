import { pause } from '@/core/pause'
const PATIENCE_MS = 5000

const duties = new Set<() => Promise<unknown>>()

/** Adds a task that is done for colleagues before another user takes over the device. */
export const beforeHandover = (duty: () => Promise<unknown>): void => void duties.add(duty)

export const handOver = (): Promise<unknown> =>
  Promise.race([Promise.allSettled([...duties].map((duty) => duty())), pause(PATIENCE_MS)])
