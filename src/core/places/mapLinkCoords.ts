import type { Coordinates } from './coordinates'

const NUMBER = String.raw`(-?\d+(?:\.\d+)?)`
const PAIR = String.raw`${NUMBER},\s*${NUMBER}`

/** The forms in which map pages write a place into their address, the surest first. */
const FORMS = [
  new RegExp(`@${PAIR}`),
  new RegExp(`[?&](?:q|query)=${PAIR}`),
  new RegExp(`!3d${NUMBER}[!&]4d${NUMBER}`),
]
const ANY_PAIR = new RegExp(PAIR, 'g')

/** The coordinates in a pasted map link, else the last pair of numbers in the text. */
export function parseMapLinkCoords(text: unknown): Coordinates | null {
  if (typeof text !== 'string') return null
  const found =
    FORMS.map((form) => form.exec(text)).find(Boolean) ?? [...text.matchAll(ANY_PAIR)].at(-1)
  return found ? { lat: Number(found[1]), lng: Number(found[2]) } : null
}
