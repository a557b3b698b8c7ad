/*
 * Turns a suggestion's `categoryKey` into a label and an icon by testing it against ordered
 * tables, where the first matching row wins.
 */
import type { PlaceSuggestion } from './geocoders'

const STREET = /address|street/
const AREA = /place|locality|neighbourhood/
const STATION = /station|terminal/
const SHOP = /shop|store|commercial/
const BUILDING = /building/

type Table = [RegExp, string][]

const LABELS: Table = [
  [STREET, 'Dirección'],
  [AREA, 'Zona'],
  [/poi|venue/, 'Lugar'],
  [STATION, 'Terminal'],
  [SHOP, 'Comercio'],
  [BUILDING, 'Edificio'],
]

/**
 * The order differs from `LABELS`, with areas last: a key like `place_shop` is labelled `Zona` but
 * gets 🏪.
 */
const ICONS: Table = [
  [STREET, '🛣️'],
  [STATION, '🚌'],
  [SHOP, '🏪'],
  [BUILDING, '🏢'],
  [AREA, '📌'],
]

const firstMatch = (table: Table, { categoryKey }: PlaceSuggestion) =>
  table.find(([words]) => words.test(categoryKey.toLowerCase()))?.[1]

export const placeCategoryLabel = (place: PlaceSuggestion): string =>
  place.isCurrentLocation ? 'Actual' : (firstMatch(LABELS, place) ?? 'Ubicación')

export const placeCategoryIcon = (place: PlaceSuggestion): string =>
  firstMatch(ICONS, place) ?? '📍'
