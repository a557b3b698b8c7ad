import { readAhead } from '@/core/net/readAhead'
import { roomQueries } from './roomQueries'

/** Reads a raffle while the code of its room is still loading. */
export const readRoom = (code: string) =>
  Promise.all([readAhead(roomQueries.detail(code)), readAhead(roomQueries.numbers(code))])
