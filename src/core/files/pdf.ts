import type { jsPDFOptions } from 'jspdf'
import { loadCode } from '@/core/screens/loadCode'
import type { Pdf, TextStyle } from './pdf/Pdf'

export type { Pdf, TextStyle }

const importWriter = () => import('./pdf/Pdf')

/** Fetches the writer while somebody still chooses what to save. A failure shows at its use. */
export const preloadPdf = (): void => void importWriter().catch(() => undefined)

/**
 * An empty document, A4 and measured in millimetres unless told otherwise; it ends with
 * `pdf.save(fileName)`. The writer loads with the first one.
 */
export async function createPdf(options?: jsPDFOptions): Promise<Pdf> {
  const { newPdf } = await loadCode(importWriter)
  return newPdf(options)
}
