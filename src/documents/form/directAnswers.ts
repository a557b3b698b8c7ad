/*
 * Two changes made to answers on their way to a document: the photo is turned into HTML, and empty
 * answers can be filled with samples. Both return the answers by the same keys and leave the
 * object they were given as it was.
 */
import type { DocumentTemplateField, FieldValues } from '../records'

const PHOTO_STYLE = 'width:3cm;height:4cm;object-fit:cover;border-radius:4px;'

/** The answers as the back end puts them into a document: the photo as a picture. */
export function prepareDocumentAnswers(answers: FieldValues): FieldValues {
  // Without a photo, or with one that isn't a data URL, the same object is returned.
  if (!answers.foto?.startsWith('data:image')) return answers
  // A double quote would end the `src` attribute early.
  const source = answers.foto.replaceAll('"', '%22')
  return { ...answers, foto: `<img src="${source}" style="${PHOTO_STYLE}" />` }
}

const EMAIL = 'ana.rojas@example.com'
const PHONE = '04141234567'

/**
 * Looked up by the key in lower case, so new keys must be written that way. In a Map, a question
 * called "constructor" finds nothing, where a plain object would return an inherited member.
 */
const SAMPLES = new Map(
  Object.entries({
    nombre: 'Ana Isabel Rojas',
    ced: 'V-12345678',
    fecnacimiento: '1992-05-14',
    fecha_nacimiento: '1992-05-14',
    ecivil: 'soltera',
    estado_civil: 'soltera',
    nacionalidad: 'Venezolana',
    direccion: 'Av. Bolívar, edificio Los Samanes, piso 3, Valencia',
    telefono: PHONE,
    telf1: PHONE,
    telf2: '04247654321',
    correo: EMAIL,
    destrezas: 'Responsable, puntual y con facilidad para trabajar en equipo.',
    empresa1: 'Comercial Los Andes, C.A.',
    empresa2: 'Distribuidora El Faro, C.A.',
    cargo1: 'Asistente administrativa',
    cargo2: 'Cajera',
    duracion1: '2020 - 2024',
    duracion2: '2016 - 2020',
  }),
)

/**
 * `place` counts from zero over all the questions, so the first one, if a number, gets "1".
 */
function sampleByType(field: DocumentTemplateField, place: number): string {
  const name = field.label || field.field_key
  switch (field.field_type) {
    case 'date':
      return '1990-01-01'
    case 'email':
      return EMAIL
    case 'phone':
      return PHONE
    case 'number':
      return String(place + 1)
    case 'textarea':
      return `Texto de ejemplo para ${name}.`
    case 'select':
      return field.options?.[0]?.value ?? ''
    default:
      return `Ejemplo ${name}`
  }
}

/** Fills empty answers with samples, to try a template without typing. */
export function fillDemoAnswers(
  fields: readonly DocumentTemplateField[],
  answers: FieldValues,
): FieldValues {
  const filled = { ...answers }
  for (const [place, field] of fields.entries()) {
    const key = field.field_key.toLowerCase()
    // A sample for the key wins over one for the type: "ced" gets its text even as a number
    // question. An answer of spaces isn't empty here and stays.
    if (key !== 'foto') filled[field.field_key] ||= SAMPLES.get(key) ?? sampleByType(field, place)
  }
  return filled
}
