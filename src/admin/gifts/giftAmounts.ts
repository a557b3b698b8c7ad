/** What is wrong with an amount that is given away, or a limit. */
export const belowZero = (amount: number) => amount < 0 && 'No puede ser menor que 0'
export const belowOne = (limit: number | null) => limit !== null && limit < 1 && 'Debe ser 1 o más'
