import { toNumber } from './numbers'

/** The whole number at the beginning of a text: 12 for "12.9", 0 without one. */
export const wholeNumberOf = (text: unknown): number => Number.parseInt(String(text), 10) || 0

export const decimalOf = (text: string): number => toNumber(text.replace(',', '.'))

export const digitsOf = (text: string): string => text.replace(/\D/g, '')
