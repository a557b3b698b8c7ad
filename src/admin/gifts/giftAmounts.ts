/** The error of an amount below 0, or of a limit below 1. */
export const belowZero = (amount: number) => amount < 0 && 'No puede ser menor que 0'
export const belowOne = (limit: number | null) => limit !== null && limit < 1 && 'Debe ser 1 o más'
