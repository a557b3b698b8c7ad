/*
 * Checks which state is shown after a read, and how the remaining cards are counted. The states
 * are shared constants, since toBe tells by identity which one was returned.
 */
import { expect, test } from 'vitest'
import type { CaidaRoom } from '../caidaRecords'
import { cardsLeft, stateAfterRead } from './shownState'

/**
 * One hidden card here against two in the read, so the two states differ as an older read would.
 */
const shown = { hands: { ana: [null] } }
const read = { hands: { ana: [null, null] } }
/**
 * Has scores but no hands, so a read with hands may replace it even in a running game.
 */
const handless = { scores: { ana: 3 } }

test.each([
  ['an empty state changes nothing', 'finished', shown, {}, shown],
  ['older hands leave those of an update', 'playing', shown, read, shown],
  ['the first hands are shown', 'playing', handless, read, read],
  ['a state without hands leaves the shown one', 'playing', shown, handless, shown],
  ['after the game the read holds', 'finished', shown, read, read],
])('%s', (_case, status, before, game_state, expected) => {
  expect(stateAfterRead(before, { status, game_state } as CaidaRoom)).toBe(expected)
})

test('the cards left are those in the deck and in all hands', () => {
  // 20 in the deck, 2 hidden cards and a missing hand, which counts as 0, make 22.
  expect(cardsLeft({ deck: Array(20), hands: { ana: [null, null], beto: undefined } })).toBe(22)
})
