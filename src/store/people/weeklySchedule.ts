/** Indexed by the weekday's number, 0 = Sunday. */
export const WEEKDAY_NAMES = [
  'Domingo',
  'Lunes',
  'Martes',
  'Miércoles',
  'Jueves',
  'Viernes',
  'Sábado',
] as const

/** One day of a staff calendar's form; an empty time is not set. */
export interface WeekdaySchedule {
  weekday: number
  start: string
  end: string
  breakMinutes: string
}

export const emptyWeeklySchedule = (): WeekdaySchedule[] =>
  WEEKDAY_NAMES.map((_, weekday) => ({ weekday, start: '', end: '', breakMinutes: '0' }))
