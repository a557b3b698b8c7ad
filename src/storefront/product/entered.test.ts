/*
 * Checks what a product's dialog finds when it opens again: the held hour, the typed text and the
 * chosen options. Each test writes through the keeping functions and reads back after the user,
 * the time or the product has changed. The tests share one stubbed storage.
 */
import { expect, test, vi } from 'vitest'
import { adoptStoredSession } from '@/core/session/storedSession'
import { stubStorage } from '@/core/stubStorage'
import type { Product } from '@/store/records'
import type { ShownProduct } from '../useProductDialog'
import { keepChosen, keepEntered, readChosen, readEntered } from './entered'

/**
 * Imports run before these stubs, so the stubs serve the calls in the tests, not the loading of
 * the modules.
 */
const stored = stubStorage('localStorage', 'sessionStorage')
vi.stubGlobal('window', {})

/**
 * `line` must be null: `keepEntered` ignores a line of the cart.
 */
const BLANK = {
  typed: {},
  documents: [],
  passengers: [],
  offer: null,
  appointment: null,
  line: null,
}

/**
 * The storage is filled first, as `adoptStoredSession` gets no arguments.
 */
function signIn(id: string): void {
  stored.set('token', id).set('user', JSON.stringify({ id }))
  adoptStoredSession()
}

test('a held hour waits for its holder only, who may have been a visitor', () => {
  const appointment = { hold_id: 'h1', start_at: '2099-01-05T14:00:00Z' }
  const cut = { ...BLANK, product: { id: 'corte' }, appointment }
  const hold = () => keepEntered(cut as unknown as ShownProduct)
  // Held by a visitor, the hour passes to Maria when she signs in. Held again under her name, it
  // is withheld from Pedro.
  hold()
  signIn('maria')
  expect(readEntered('corte').appointment).toEqual(appointment)
  hold()
  signIn('pedro')
  expect(readEntered('corte').appointment).toBeNull()
})

test('what was typed for a product is gone days later', () => {
  // Drafts last three days: two days later the text is there, after four it is gone.
  vi.useFakeTimers({ now: new Date('2026-12-01') })
  const typed = { carta: { nombre: 'Ana' } }
  // Answered before signing in.
  const documents = [{ template_id: 'sobre', field_values: { para: 'Luis' } }]
  const letter = { ...BLANK, product: { id: 'carta' }, typed, documents }
  keepEntered(letter as unknown as ShownProduct)
  vi.setSystemTime(new Date('2026-12-03'))
  expect(readEntered('carta').typed).toEqual({ ...typed, sobre: { para: 'Luis' } })
  vi.setSystemTime(new Date('2026-12-05'))
  expect(readEntered('carta').typed).toEqual({})
  vi.useRealTimers()
})

test('a trip opens as it was chosen, but not for other travellers, nor without their options', () => {
  const bed = (id: string) => ({ id, group_name: 'Cama', name: id, tracks_stock: true })
  const trip = { id: 'roques', modifiers: [bed('alta'), bed('baja')] }
  const modifiers = { Cama: { alta: 1, baja: 1 } }
  keepChosen({ product: trip, quantity: 2, modifiers, line: null } as unknown as ShownProduct)
  // `wanted` must equal the kept quantity of 2 or be left out, so 3 finds nothing.
  const chosenIn = (product: object, wanted?: number) =>
    readChosen(product as Product, wanted).modifiers
  expect(chosenIn(trip)).toEqual(modifiers)
  expect(chosenIn(trip, 2)).toEqual(modifiers)
  expect(chosenIn(trip, 3)).toBeUndefined()
  expect(chosenIn({ ...trip, modifiers: [bed('alta')] })).toBeUndefined()
})
