/** The most that a first visit may load, in kB of compressed script. */
export const SCRIPT_LIMITS: Record<string, number> = {
  '/': 150,
  '/login': 150,
  '/lobby': 230,
  '/store/la-espiga/dashboard': 260,
  '/profile': 230,
  '/market': 230,
  '/games': 230,
  '/bingo': 230,
  '/bingo/v2/room/926054': 230,
  '/bingo/v2/play/482913': 230,
  '/poker/lobby': 230,
  '/poker/table/759346': 230,
  '/caida/lobby': 230,
  '/caida/room/307518': 230,
  '/roulette/lobby': 230,
  '/roulette/room/640271': 230,
}
