import { readAhead } from '@/core/net/readAhead'
import { roomQueries } from './roomQueries'

/** Reads a raffle while its room's code is still on the way. */
export const readRoom = (code: string) =>
  Promise.all([readAhead(roomQueries.detail(code)), readAhead(roomQueries.numbers(code))])
