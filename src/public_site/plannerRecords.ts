/** One line of the weekly agenda. */
export interface PlannerTask {
  /** A weekday in capitals. */
  day: string
  time: string
  content: string
  /** "valor", "conexion", "venta", "motivacion" or another kind of content. */
  type: string
  platform: string
  status: string
  notes: string
  completed: boolean
}

export interface ContentIdea {
  category: string
  title: string
  type: string
  platform: string
  /** Ways to tell the idea. */
  options?: string[]
}

export interface PlanRequest {
  prompt: string
}

/** What the back end makes of a goal. Either part may be missing. */
export interface GeneratedPlan {
  planner?: { tasks?: Omit<PlannerTask, 'completed'>[] }
  ideas?: ContentIdea[]
}
