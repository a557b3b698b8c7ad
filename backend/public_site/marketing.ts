/*
 * Answers a visitor's prompt with a marketing plan made from fixed texts. The route reduces the
 * prompt to a goal, and planFor appends that goal to the text of every task and idea. The same
 * goal therefore gives the same plan, and nothing is stored.
 */
import type { GeneratedPlan, PlanRequest } from '@/public_site/plannerRecords'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'

/**
 * Columns are read by position in planFor: day, time, type, platform and text.
 */
const WEEK = [
  ['LUNES', '8:00 AM', 'motivacion', 'Instagram', 'Anuncia la meta de la semana'],
  ['MARTES', '12:00 PM', 'valor', 'TikTok', 'Comparte tres consejos'],
  ['MIÉRCOLES', '7:00 PM', 'conexion', 'Instagram Stories', 'Haz una encuesta a tu público'],
  ['JUEVES', '1:00 PM', 'valor', 'YouTube', 'Muestra cómo lo haces'],
  ['VIERNES', '6:00 PM', 'venta', 'Instagram', 'Lanza una oferta de 48 horas'],
  ['SÁBADO', '11:00 AM', 'conexion', 'TikTok', 'Dale la palabra a un cliente'],
  ['DOMINGO', '5:00 PM', 'venta', 'WhatsApp', 'Recuerda las últimas horas'],
] as const

/**
 * The fourth column becomes the title; whatever follows it becomes the options, so a row may have
 * more or fewer than two.
 */
const IDEAS = [
  ['TUTORIAL', 'valor', 'YouTube', 'Guía rápida', 'Paso a paso', 'Errores comunes'],
  ['HISTORIA', 'conexion', 'Instagram', 'Detrás de cámaras', 'Cómo empezó', 'Un día de trabajo'],
  ['TESTIMONIO', 'conexion', 'TikTok', 'Hablan los clientes', 'Antes y después', 'Una reseña real'],
  ['OFERTA', 'venta', 'Instagram', 'Solo por hoy', 'Un combo especial', 'Cuenta regresiva'],
  ['RETO', 'motivacion', 'TikTok', 'Reto de siete días', 'Un paso diario', 'Premio al final'],
  ['PREGUNTAS', 'valor', 'Instagram Stories', 'Dudas frecuentes', 'Mitos', 'Respuestas en vivo'],
] as const

/** A week of tasks and six ideas. The real planner is a language model. */
function planFor(goal: string): GeneratedPlan {
  // With the goal "vender café", Monday's task reads "Anuncia la meta de la semana: vender café".
  const about = (what: string) => `${what}: ${goal}`
  return {
    planner: {
      tasks: WEEK.map(([day, time, type, platform, what]) => ({
        day,
        time,
        type,
        platform,
        content: about(what),
        status: 'Pendiente',
        notes: '',
      })),
    },
    ideas: IDEAS.map(([category, type, platform, what, ...options]) => ({
      category,
      type,
      platform,
      options,
      title: about(what),
    })),
  }
}

/** The helper of the marketing planner. Visitors can use it, too. */
export const marketing: Family = {
  routes(router) {
    router.post('/sharing/generate-plan', (req, res) => {
      const { prompt = '' } = req.body as Partial<PlanRequest>
      // Drops the lead-in so that the goal reads well after the colon: "Un plan para vender café"
      // becomes "vender café". Trimming comes first, as the pattern is tied to the start.
      const goal = prompt.trim().replace(/^(un )?plan (para|de) /i, '')
      // A blank prompt is refused. The cut to 120 characters limits the answer's size, as the goal
      // is repeated in 13 texts.
      res.json(goal ? planFor(goal.slice(0, 120)) : refuse(400, 'Escribe un objetivo'))
    })
  },
}
