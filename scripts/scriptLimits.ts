/** The most that a first visit may load, in kB of compressed script. */
export const SCRIPT_LIMITS: Record<string, number> = {
  '/': 154,
  '/login': 143,
  '/lobby': 230,
  '/store/la-espiga/dashboard': 260,
  '/profile': 243,
  '/market': 231,
  '/admin': 234,
  '/admin/ubicacion': 238,
  '/games': 230,
  '/bingo': 230,
  '/bingo/v2/room/926054': 235,
  '/bingo/v2/play/482913': 230,
  '/poker/lobby': 230,
  '/poker/table/759346': 236,
  '/caida/lobby': 234,
  '/caida/room/307518': 234,
  '/defender': 230,
  '/moba/play/731902': 234,
  '/roulette/lobby': 234,
  '/roulette/room/640271': 230,
}

/** Screens that need more before they can show anything. */
const HEAVIER: [path: RegExp, kB: number][] = [
  [/\/dashboard/, 245],
  [/\/pos$/, 215],
  [/^\/raffles\/\d/, 213],
  [/^\/(mercadeo|garage-sales)$/, 210],
]

/**
 * The most that the first picture of a page may wait for. What goes beyond it is mostly a dialog,
 * menu or chart that a screen imports although nobody has opened it yet: see `lateDialogs`.
 */
export const firstPictureLimit = (address: string): number =>
  HEAVIER.find(([path]) => path.test(address))?.[1] ?? 194
