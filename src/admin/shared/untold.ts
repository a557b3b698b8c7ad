/** The answer for a case that has left its queue after a lost answer: it is unknown who decided, and how. */
export const UNTOLD = 'untold'

export const unlessUntold = (which: string, text: string) => (answer: unknown) =>
  answer === UNTOLD ? `${which} ya tiene una decisión, tuya o de otro administrador` : text
