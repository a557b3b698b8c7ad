import { randomUUID } from 'node:crypto'
import { answerText } from '@/documents/answerText'
import { layoutOf } from '@/documents/pageLayout'
import type { DocumentTemplate, DocumentTemplateField, FieldValues } from '@/documents/records'
import { refuse } from '../server/refusal.ts'
import { Paper } from './Paper.ts'

/** The one source document that the local back end can read. */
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

/** One question for each variable of a document. */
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

/** An answer as people read it, whether or not its question is known. */
function readable({ fields }: DocumentTemplate, key: string, answer = ''): string {
  const field = fields?.find(({ field_key }) => field_key === key)
  return field ? answerText(field, answer) : answer
}

/** All that was written, without the photos. */
export const wordsOf = (template: DocumentTemplate, answers: FieldValues): string[] =>
  Object.entries(answers)
    .map(([key, answer]) => readable(template, key, answer))
    .filter((answer) => answer.trim() && !answer.startsWith('data:'))

const MM = 72 / 25.4

/** The source with the answers in it; without a source, the answers one below the other. */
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
  // Bare from a cart, inside an <img> from the store's own form.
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
