/*
 * Holds the starting data of the planner: the template of a task, a sample agenda and a set of
 * ideas. The agenda is what `loadPlan` uses when no tasks are stored. Ideas become tasks through
 * `taskFrom`.
 */
import type { ContentIdea, PlannerTask } from '../plannerRecords'

/**
 * Added as it is by the plus button, spread into other tasks, and given to `like` when stored rows
 * are read. The same object can stand in a list several times, so it must never be changed in
 * place.
 */
export const NEW_TASK: PlannerTask = {
  day: 'LUNES',
  time: '12:00 PM',
  content: 'Nueva tarea',
  type: 'valor',
  platform: 'Instagram',
  status: 'Pendiente',
  notes: '',
  completed: false,
}

/**
 * Each task overrides just what differs from `NEW_TASK`, so all three fall on "LUNES" and start
 * uncompleted.
 */
export const DEFAULT_AGENDA: PlannerTask[] = [
  {
    ...NEW_TASK,
    time: '8:00 AM',
    content: 'Semana nueva, meta nueva: el primer paso se da hoy',
    type: 'motivacion',
    notes: 'Reel corto',
  },
  {
    ...NEW_TASK,
    time: '2:00 PM',
    content: 'Cómo planifico mi semana para generar ingresos',
    platform: 'TikTok',
    notes: 'Video tutorial',
  },
  {
    ...NEW_TASK,
    time: '8:00 PM',
    content: 'En vivo: preguntas y respuestas sobre TarvoQOR',
    type: 'conexion',
    platform: 'Instagram Stories',
    notes: 'Encuesta interactiva',
  },
]

/**
 * `options` shows on the idea's card but isn't carried into the task.
 */
export const BUILT_IN_IDEAS: ContentIdea[] = [
  {
    category: 'TRADING',
    title: 'Cómo lograr tu primer ingreso invirtiendo',
    type: 'valor',
    platform: 'YouTube',
    options: ['Tutorial paso a paso', 'Análisis del mercado', 'Estrategia de riesgo'],
  },
  {
    category: 'EDUCACIÓN',
    title: 'Lo que la escuela no te enseñó sobre el dinero',
    type: 'valor',
    platform: 'TikTok',
    options: ['Un mito del dinero', 'Una verdad del dinero', 'Educación económica'],
  },
  {
    category: 'VIAJES',
    title: 'Viaja con poco usando los planes de TarvoQOR',
    type: 'valor',
    platform: 'TikTok',
    options: ['Guía de viaje', 'Consejos para ahorrar', 'Una experiencia real'],
  },
  {
    category: 'PRODUCTIVIDAD',
    title: 'Organiza tu día para ganar un dinero extra',
    type: 'valor',
    platform: 'LinkedIn',
    options: ['Rutina de la mañana', 'Manejo del tiempo', 'Hábitos productivos'],
  },
]
