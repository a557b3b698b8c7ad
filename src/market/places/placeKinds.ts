/*
 * Names the kinds of place in Spanish; 'global' has no label, so readers need a fallback.
 */
import type { PlaceKind } from '../records'

export const PLACE_LABELS: Partial<Record<PlaceKind, string>> = {
  mall: 'Centro Comercial',
  fair: 'Feria',
  event: 'Evento',
}
