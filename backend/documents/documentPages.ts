import { randomUUID } from 'node:crypto'
import { answerText } from '@/documents/answerText'
import { layoutOf } from '@/documents/pageLayout'
import type { DocumentTemplate, DocumentTemplateField, FieldValues } from '@/documents/records'
import { refuse } from '../server/refusal.ts'
import { Paper } from './Paper.ts'

/** The only source document that this back end can read. */
export const SAMPLE_LETTER_URL = 'https://docs.example/constancia-de-trabajo'

const SAMPLE_LETTER = `A quien pueda interesar:

Por medio de la presente, {{empresa}} hace constar que {{nombre}}, titular de la cédula de identidad {{cedula}}, trabaja con nosotros en el cargo de {{cargo}}, con responsabilidad y buena conducta.

Constancia que se expide a petición de la parte interesada, con fecha {{fecha}}.

Atentamente,

{{empresa}}`

const VARIABLE = /\{\{(\w+)\}\}/g
const QUESTIONS: Record<string, Partial<DocumentTemplateField>> = {
  empresa: { label: 'Empresa' },
  nombre: { label: 'Nombre completo' },
  cedula: { label: 'Cédula', placeholder: 'V-12345678' },
  cargo: { label: 'Cargo' },
  fecha: { label: 'Fecha', field_type: 'date' },
}

const sourceAt = (url: string | null | undefined) =>
  url?.trim() === SAMPLE_LETTER_URL ? SAMPLE_LETTER : undefined

export const canRead = (url: string | null | undefined) => sourceAt(url) !== undefined

/** The questions of a document: one for each variable in its text. */
export function questionsAt(url: string | null | undefined, content?: string) {
  const source =
    content ||
    sourceAt(url) ||
    refuse(400, `No pudimos abrir ese documento. Prueba con ${SAMPLE_LETTER_URL}`)
  const keys = new Set([...source.matchAll(VARIABLE)].map(([, key]) => key!))
  return [...keys].map((key): DocumentTemplateField => ({
    id: randomUUID(),
    field_key: key,
    label: key,
    field_type: 'text',
    is_required: true,
    ...QUESTIONS[key],
  }))
}

/** An answer in words, even if its question no longer exists. */
function readable({ fields }: DocumentTemplate, key: string, answer = ''): string {
  const field = fields?.find(({ field_key }) => field_key === key)
  return field ? answerText(field, answer) : answer
}

/** All answers in words, without photos. */
export const wordsOf = (template: DocumentTemplate, answers: FieldValues): string[] =>
  Object.entries(answers)
    .map(([key, answer]) => readable(template, key, answer))
    .filter((answer) => answer.trim() && !answer.startsWith('data:'))

const MM = 72 / 25.4

/**
 * Draws a document: the source text with the answers filled in or, without a source, a list of the
 * answers.
 */
export async function drawDocument(template: DocumentTemplate, answers: FieldValues) {
  const layout = layoutOf(template)
  const paper = await Paper.open({
    format: layout.page_format,
    font: template.metadata?.font_family,
    margins: {
      top: layout.margin_top_mm * MM,
      right: layout.margin_right_mm * MM,
      bottom: layout.margin_bottom_mm * MM,
      left: layout.margin_left_mm * MM,
    },
  })
  const { foto, ...texts } = answers
  const textOf = (key: string) => readable(template, key, texts[key])
  paper.write(template.name, { size: 18, isBold: true, align: 'center' })
  paper.y += 30
  // A cart sends the photo as a plain data URL, the store's own form inside an <img>.
  const photo = /data:image[^"]+/.exec(foto ?? '')?.[0]
  if (photo) {
    paper.place(photo, { x: paper.left, y: paper.y, width: 30 * MM, height: 40 * MM })
    paper.y += 46 * MM
  }
  const text =
    sourceAt(template.source_url)?.replaceAll(VARIABLE, (_, key: string) => textOf(key)) ??
    Object.keys(texts).map(textOf).join('\n\n')
  paper.write(text, { size: 12 })
  return paper
}
