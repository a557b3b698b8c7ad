/*
 * Looks a state up in a fixed table of Spanish words.
 */
import { displayText } from '@/core/format'

const STATES = new Map([
  ['pending', 'Pendiente'],
  ['held', 'Apartado'],
  ['confirmed', 'Confirmado'],
  ['preparing', 'Preparando'],
  ['ready', 'Listo'],
  ['completed', 'Completado'],
  ['cancelled', 'Cancelado'],
  ['void', 'Anulado'],
  ['paid', 'Pagado'],
  ['unpaid', 'Sin pagar'],
  ['draft', 'Borrador'],
  ['active', 'Activo'],
])

/** A state in Spanish; an unknown one stays as it came. */
export function stateText(state: unknown, whenMissing = 'pending'): string {
  // Empty text becomes `whenMissing`, which then goes through the table too: with the default, a
  // missing state reads "Pendiente".
  const text = displayText(state) || whenMissing
  return STATES.get(text) ?? text
}
