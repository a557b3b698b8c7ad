import { readAhead } from '@/core/readAhead'
import { raffleQueries } from './queries'

/** Reads a raffle while its room's code is still on the way. */
export const readRoom = (code: string) =>
  Promise.all([readAhead(raffleQueries.detail(code)), readAhead(raffleQueries.numbers(code))])
