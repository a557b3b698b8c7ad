/*
 * Serves the story campaign: its chapters, its missions and each player's progress. The campaign
 * itself is constant; `storyPlayed` in the world holds only what a player has started or won.
 * Statuses are not stored but worked out from that record at each request, so a win opens the next
 * mission without a further write. Requests that start or complete a mission first pass through
 * `openMission`, which turns away unknown and locked ones.
 */
import type { StoryChapter, StoryMission, StoryStatus } from '@/games/arena/storyRecords'
import type { Family } from '../../server/backend.ts'
import { refuse } from '../../server/refusal.ts'
import type { StoredUser, World } from '../../server/world.ts'
import { isWholeBetween } from '../checks.ts'

/**
 * Without the two fields that differ by player; `shown` adds them for the answer.
 */
type Mission = Omit<StoryMission, 'player_status' | 'best_time_ms'>
type Chapter = Omit<StoryChapter, 'player_status'> & { missions: Mission[] }

/** The campaign, in the order in which its chapters open. */
const CHAPTERS: Chapter[] = [
  {
    id: 'c1',
    title: 'El servidor dormido',
    description: 'Algo despertó entre los bastidores del centro de datos.',
    missions: [
      {
        id: 'm1',
        title: 'La sala fría',
        description: 'Entra, limpia dos salas y encuentra la salida.',
        mission_type: 'exploración',
        difficulty: 1,
        map_config: { rooms: 2 },
      },
      {
        id: 'm2',
        title: 'Cables sueltos',
        description: 'Tres salas, y más de uno espera en cada una.',
        mission_type: 'exploración',
        difficulty: 2,
        map_config: { rooms: 3 },
      },
    ],
  },
  {
    id: 'c2',
    title: 'El valle sin luz',
    description: 'Una señal apaga la ciudad, cuadra por cuadra.',
    missions: [
      {
        id: 'm3',
        title: 'La calle ciega',
        description: 'Cinco salas a oscuras.',
        mission_type: 'exploración',
        difficulty: 2,
        map_config: { rooms: 5 },
      },
      {
        id: 'm4',
        title: 'La subestación',
        description: 'La luz no vuelve sola.',
        mission_type: 'defensa',
        difficulty: 3,
        map_config: { rooms: 4 },
        // Enough enemies to destroy the core if the player builds nothing.
        waves_config: [
          {
            enemies: [
              { type: 'mite_scrap', count: 2 },
              { type: 'mite_scrap', count: 2 },
              { type: 'mite_scrap', count: 2 },
              { type: 'mite_scrap', count: 2 },
            ],
            interval: 2500,
          },
          {
            enemies: [
              { type: 'hacker_drone', count: 2 },
              { type: 'mite_scrap', count: 2 },
              { type: 'hacker_drone', count: 2 },
              { type: 'mite_scrap', count: 2 },
              { type: 'hacker_drone', count: 2 },
            ],
            interval: 2500,
          },
          {
            enemies: [
              { type: 'hacker_drone', count: 3 },
              { type: 'mite_scrap', count: 2 },
              { type: 'hacker_drone', count: 3 },
              { type: 'inflation_beast' },
              { type: 'hacker_drone', count: 3 },
            ],
            interval: 3000,
          },
        ],
      },
      {
        id: 'm5',
        title: 'El núcleo',
        description: 'De aquí sale la señal. Alguien la cuida.',
        mission_type: 'jefe',
        difficulty: 4,
        map_config: { rooms: 5 },
        boss_config: { type: 'primordial_core' },
      },
    ],
  },
]
/**
 * One list across the chapters, so the order above also decides what opens what: m3, the first of
 * c2, waits for m2, the last of c1. Moving or inserting a mission changes what players find
 * locked.
 */
const MISSIONS = CHAPTERS.flatMap(({ missions }) => missions)

/**
 * An empty object already has a meaning: the mission has been started, but not won.
 */
interface Played {
  /** Undefined until the mission has been won. */
  best_time_ms?: number
}

export interface StoryState {
  /** By user, then by mission. */
  storyPlayed: Record<string, Record<string, Played>>
}

declare module '../../server/world.ts' {
  interface World extends StoryState {}
}

/**
 * Creates the player's record at the first request, even one that only reads. The result is the
 * stored object itself, so what the routes write into it is kept in the world.
 */
const playedBy = ({ storyPlayed }: World, { id }: StoredUser) => (storyPlayed[id] ??= {})

type AllPlayed = Record<string, Played>
const isWon = (played: AllPlayed, { id }: Mission) => played[id]?.best_time_ms !== undefined

/**
 * A win is looked at first, so a completed mission stays completed even if the one before it
 * hasn't been won. The first mission has none before it, since index -1 gives undefined, and is
 * therefore open from the beginning. `indexOf` compares objects, so `mission` must come from
 * `CHAPTERS` itself and not be a copy.
 */
function missionStatus(played: AllPlayed, mission: Mission): StoryStatus {
  if (isWon(played, mission)) return 'completed'
  const before = MISSIONS[MISSIONS.indexOf(mission) - 1]
  if (before && !isWon(played, before)) return 'locked'
  return played[mission.id] ? 'in_progress' : 'available'
}

function chapterStatus(played: AllPlayed, { missions }: Chapter): StoryStatus {
  const states = missions.map((mission) => missionStatus(played, mission))
  if (states.every((state) => state === 'completed')) return 'completed'
  // With m3 won and m4 still available, c2 is in progress. Before the first win, the chapter
  // simply has the status of its first mission: locked, available or in progress.
  if (states[0] === 'completed') return 'in_progress'
  return states[0]!
}

/**
 * A mission without a win shows 0 as its best time, so clients must not read 0 as a record.
 */
const shown = (played: AllPlayed, mission: Mission): StoryMission => ({
  ...mission,
  player_status: missionStatus(played, mission),
  best_time_ms: played[mission.id]?.best_time_ms ?? 0,
})

export const story: Family = {
  state: (): StoryState => ({ storyPlayed: {} }),
  routes(router, backend) {
    const { world } = backend

    // Missions already completed pass too, so that they can be played again for a better time.
    const openMission = (played: AllPlayed, id: string): Mission => {
      const mission = MISSIONS.find((one) => one.id === id) ?? refuse(404, 'Misión no encontrada')
      return missionStatus(played, mission) === 'locked'
        ? refuse(403, 'Completa antes la misión anterior')
        : mission
    }

    router.get('/story/chapters', (req, res) => {
      const played = playedBy(world, backend.userOf(req))
      const chapters = CHAPTERS.map((chapter): StoryChapter => {
        const { id, title, description } = chapter
        // The missions are left out here; the client asks for them chapter by chapter.
        return { id, title, description, player_status: chapterStatus(played, chapter) }
      })
      res.json({ chapters })
    })

    router.get('/story/chapter/:id/missions', (req, res) => {
      const played = playedBy(world, backend.userOf(req))
      const chapter = CHAPTERS.find(({ id }) => id === req.params.id)
      if (!chapter) return refuse(404, 'Capítulo no encontrado')
      res.json({ missions: chapter.missions.map((mission) => shown(played, mission)) })
    })

    router.get('/story/progress', (req, res) => {
      const played = playedBy(world, backend.userOf(req))
      // A chapter counts only when all its missions are won. After m1, m2 and m3, the answer has
      // one chapter and three missions completed.
      const done = CHAPTERS.filter((chapter) => chapterStatus(played, chapter) === 'completed')
      res.json({
        progress: {
          chapters_completed: done.length,
          total_chapters: CHAPTERS.length,
          missions_completed: MISSIONS.filter((mission) => isWon(played, mission)).length,
          total_missions: MISSIONS.length,
        },
      })
    })

    router.post('/story/mission/:id/start', (req, res) => {
      const played = playedBy(world, backend.userOf(req))
      const mission = openMission(played, req.params.id)
      // Must not replace an existing entry: starting a won mission again would otherwise erase its
      // best time and lock the mission after it.
      played[mission.id] ??= {}
      res.json({ success: true, mission: shown(played, mission) })
    })

    // Only the best time is kept, so a repeated result changes nothing.
    router.post('/story/mission/:id/complete', (req, res) => {
      const played = playedBy(world, backend.userOf(req))
      const mission = openMission(played, req.params.id)
      // Fractions are rounded before the check, so 61,200.4 becomes 61,200 and 0.4 becomes 0,
      // which is refused. A missing time becomes NaN and is refused as well. The upper limit is
      // one day.
      const timeMs: unknown = Math.round(Number(req.body?.timeMs))
      if (!isWholeBetween(timeMs, 1, 86_400_000)) return refuse(400, 'Resultado no válido')
      // Infinity lets the first result win the comparison. Later, 75,000 after 61,200 leaves
      // 61,200.
      const best = played[mission.id]?.best_time_ms ?? Infinity
      played[mission.id] = { best_time_ms: Math.min(best, timeMs) }
      res.json({ success: true, mission: shown(played, mission) })
    })
  },
}
