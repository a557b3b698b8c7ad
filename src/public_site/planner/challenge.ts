/**
 * Defines the 20 days of the challenge, the checks a user makes on each, and the rule for when a
 * day is complete. `CHALLENGE` is fixed, while progress is kept apart from it and joined by index.
 * The order of the list is therefore part of the stored data: moving a day would attach old checks
 * to other content.
 */
export interface ChallengeDay {
  date: string
  day: string
  type: 'reel' | 'carousel'
  content: string
}

/**
 * The keys under which a day's stories are stored. The `DayProgress` type and the completion rule
 * derive from this list, but `emptyProgress` spells the keys out.
 */
export const STORIES = ['s1', 's2', 's3', 's4'] as const

export interface DayProgress {
  /** The day's post is published. Carousel days have this check too. */
  reel: boolean
  carousel: boolean
  listSent: boolean
  stories: Record<(typeof STORIES)[number], boolean>
}

/** By the day's index. */
export type ChallengeProgress = Record<string, DayProgress>

const WEEKDAYS = ['Lunes', 'Martes', 'Miércoles', 'Jueves', 'Viernes', 'Sábado', 'Domingo']
/**
 * Indexes from 0, so these are days 3, 9, 16 and 19. The other 16 days are reels.
 */
const CAROUSEL_DAYS = new Set([2, 8, 15, 18])

/**
 * Day, date and type follow from the position in the list. Index 8 gives "17 feb", "Martes" (8 % 7
 * = 1) and a carousel; the last, index 19, gives "28 feb".
 */
export const CHALLENGE: ChallengeDay[] = [
  'Hoy empiezo: por qué me comprometo con estos 20 días',
  'El gasto hormiga que se come tu quincena',
  '5 pasos para armar tu primer presupuesto',
  'Mi rutina de mañana en 30 segundos',
  'Cómo cobro con un QR, sin efectivo ni vuelto',
  'Lo que le diría a mi yo de hace cinco años',
  'Planifica tu semana conmigo en 10 minutos',
  'Ahorrar o invertir: la diferencia en un minuto',
  '4 errores de quien invierte por primera vez',
  'Un día sin distracciones: así lo logro',
  'Abrí mi tienda en línea en una tarde',
  'La constancia le gana al talento',
  'Tu fondo de emergencia: cuánto y dónde',
  'Tres preguntas para cerrar bien la semana',
  'El interés compuesto, explicado con arepas',
  '6 cosas que puedes hacer con tu cuenta TarvoQOR',
  'La regla de los dos minutos para dejar de posponer',
  'Respondo sus dudas sobre dinero',
  'Antes y después: lo que cambió con este reto',
  '¡20 días cumplidos! Celebremos lo que logramos',
].map((content, index) => ({
  date: `${9 + index} feb`,
  day: WEEKDAYS[index % 7]!,
  type: CAROUSEL_DAYS.has(index) ? 'carousel' : 'reel',
  content,
}))

/**
 * A function, so that each call gives fresh objects. The numeric indexes become the string keys
 * "0" to "19".
 */
export const emptyProgress = (): ChallengeProgress =>
  Object.fromEntries(
    CHALLENGE.map((_, index) => [
      index,
      {
        reel: false,
        carousel: false,
        listSent: false,
        stories: { s1: false, s2: false, s3: false, s4: false },
      },
    ]),
  )

/** How many stories of the day are done. Stored checks may lack any part. */
export const storiesDone = (checks: Partial<DayProgress>): number =>
  STORIES.filter((story) => checks.stories?.[story]).length

/**
 * Missing checks count as an incomplete day. A reel day needs the post, the list and all four
 * stories; a carousel day needs the `carousel` check as well, so with 4 stories, `reel` and
 * `listSent` alone it stays incomplete.
 */
export const isDayComplete = ({ type }: ChallengeDay, checks?: DayProgress): boolean =>
  Boolean(
    checks?.reel &&
    checks.listSent &&
    storiesDone(checks) === STORIES.length &&
    (type === 'reel' || checks.carousel),
  )
