import type { jsPDFOptions } from 'jspdf'
import { loadCode } from '@/core/screens/loadCode'
import type { Pdf, TextStyle } from './pdf/Pdf'

export type { Pdf, TextStyle }

const importWriter = () => import('./pdf/Pdf')

/** Fetches the PDF writer ahead. A failure shows when it is used. */
export const preloadPdf = (): void => void importWriter().catch(() => undefined)

/** An empty document, by default A4 and in millimetres. The writer loads with the first one. */
export async function createPdf(options?: jsPDFOptions): Promise<Pdf> {
  const { newPdf } = await loadCode(importWriter)
  return newPdf(options)
}
