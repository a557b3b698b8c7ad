/** Stands in for a lost answer about a case that has left its queue: nothing tells who decided, or what. */
export const UNTOLD = 'untold'

export const unlessUntold = (which: string, text: string) => (answer: unknown) =>
  answer === UNTOLD ? `${which} ya tiene una decisión, tuya o de otro administrador` : text
