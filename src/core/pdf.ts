import type { jsPDFOptions } from 'jspdf'
import { loadCode } from './loadCode'
import type { Pdf, TextStyle } from './pdf/Pdf'

export type { Pdf, TextStyle }

/**
 * An empty document, A4 and measured in millimetres unless told otherwise; it ends with
 * `pdf.save(fileName)`. The writer loads with the first one.
 */
export async function createPdf(options?: jsPDFOptions): Promise<Pdf> {
  const { newPdf } = await loadCode(() => import('./pdf/Pdf'))
  return newPdf(options)
}
