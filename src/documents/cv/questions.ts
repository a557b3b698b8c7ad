/*
 * Holds the fields of the CV form as data: the key each one writes, its label and the kind of
 * control. Entries looks up a list in ENTRY_KINDS by its ListId, draws the boxes and builds blank
 * entries from them. Keys are plain strings to the compiler, so they must be matched by hand with
 * the types of CvData.
 */
import { CV_LANGUAGE_LEVELS, CV_SKILL_LEVELS, type CvData, type CvSectionId } from '../cvRecords'

/** Changes the newest text, whenever the change arrives: people type on while a photo is read. */
export type EditCv = (change: (data: CvData) => CvData) => void

/** One field of the form. */
export interface Box {
  /**
   * The property that the text is stored under. A misspelt key still compiles, but its text lands
   * where the typed readers of CvData don't look. It must be unique within its entry, as a blank
   * entry is built as an object from these keys.
   */
  key: string
  label: string
  placeholder?: string
  type?: 'date' | 'email' | 'tel'
  autoComplete?: string
  /** Makes it a field of several lines. */
  rows?: number
  /** Makes it a choice. */
  options?: { value: string; label: string }[]
  /** The value in a new entry. */
  start?: string
  /** "short" fields share a line also on a phone; "full" ones never do. */
  width?: 'short' | 'full'
}

/**
 * These are the text keys of CvPersonal; the photo is left out because it is a data URL. The
 * asterisk is only part of the label, as a Box has no setting for required fields.
 */
export const PERSONAL_BOXES: Box[] = [
  { key: 'name', label: 'Nombre completo *', autoComplete: 'name' },
  { key: 'cedula', label: 'Cédula' },
  { key: 'birth_date', label: 'Fecha de nacimiento', type: 'date', autoComplete: 'bday' },
  { key: 'civil_status', label: 'Estado civil', placeholder: 'Soltero/a' },
  { key: 'nationality', label: 'Nacionalidad', placeholder: 'Venezolana' },
  { key: 'phone', label: 'Teléfono *', type: 'tel', autoComplete: 'tel' },
  { key: 'email', label: 'Email *', type: 'email', autoComplete: 'email' },
  { key: 'phone2', label: 'Teléfono 2', type: 'tel' },
  { key: 'address', label: 'Dirección', autoComplete: 'street-address', width: 'full' },
]

/**
 * Being a Record over CvSectionId, this stops compiling when a section is added to
 * CV_SECTION_TITLES without an example here.
 */
export const TITLE_EXAMPLES: Record<CvSectionId, string> = {
  profile: 'Perfil profesional, Sobre mí, Objetivo...',
  experience: 'Experiencia Laboral, Trayectoria...',
  education: 'Educación, Formación Académica...',
  skills: 'Habilidades, Competencias...',
  languages: 'Idiomas, Lenguas...',
  references: 'Referencias, Contactos profesionales...',
}

/**
 * Each id is also the key of its list in CvData, which is how editList finds the entries. The
 * profile is excluded because it is a single text.
 */
export type ListId = Exclude<CvSectionId, 'profile'> | 'customSections'

interface EntryKind {
  /**
   * Numbered for the heading, as in "Experiencia 1", and put in lower case for the label of the
   * remove button: "Quitar experiencia 1".
   */
  name: string
  add: string
  boxes: Box[]
  /** Entries of one line, without labels. */
  isLine?: boolean
}

/**
 * The dates of entries have no "date" type, unlike birth_date, as they may be a year or a word
 * such as "Actualidad". One-line entries hide their labels, so the name boxes repeat theirs as a
 * placeholder. A new skill starts at the level that skillOf assumes for one without a level, while
 * a language starts with none.
 */
export const ENTRY_KINDS: Record<ListId, EntryKind> = {
  experience: {
    name: 'Experiencia',
    add: 'Agregar experiencia',
    boxes: [
      { key: 'company', label: 'Empresa' },
      { key: 'position', label: 'Cargo' },
      { key: 'start_date', label: 'Fecha inicio', placeholder: '2020-01', width: 'short' },
      { key: 'end_date', label: 'Fecha fin', placeholder: 'Actualidad', width: 'short' },
      { key: 'description', label: 'Descripción', rows: 2, width: 'full' },
    ],
  },
  education: {
    name: 'Educación',
    add: 'Agregar educación',
    boxes: [
      { key: 'institution', label: 'Institución' },
      { key: 'degree', label: 'Título/Grado' },
      { key: 'start_date', label: 'Año inicio', placeholder: '2008', width: 'short' },
      { key: 'end_date', label: 'Año fin', placeholder: '2013', width: 'short' },
    ],
  },
  skills: {
    name: 'Habilidad',
    add: 'Agregar habilidad',
    isLine: true,
    boxes: [
      { key: 'name', label: 'Nombre de la habilidad', placeholder: 'Nombre de la habilidad' },
      { key: 'level', label: 'Nivel', options: CV_SKILL_LEVELS, start: 'intermediate' },
    ],
  },
  languages: {
    name: 'Idioma',
    add: 'Agregar idioma',
    isLine: true,
    boxes: [
      { key: 'name', label: 'Idioma', placeholder: 'Idioma' },
      {
        key: 'level',
        label: 'Nivel',
        placeholder: 'Nivel',
        options: CV_LANGUAGE_LEVELS.map((level) => ({ value: level, label: level })),
      },
    ],
  },
  references: {
    name: 'Referencia',
    add: 'Agregar referencia',
    boxes: [
      { key: 'name', label: 'Nombre', width: 'full' },
      { key: 'relationship', label: 'Relación', placeholder: 'Ex Supervisor' },
      { key: 'phone', label: 'Teléfono', type: 'tel' },
    ],
  },
  customSections: {
    name: 'Sección',
    add: 'Agregar sección personalizada',
    boxes: [
      {
        key: 'title',
        label: 'Título de la sección',
        placeholder: 'Ej: Certificaciones, Proyectos...',
        width: 'full',
      },
      {
        key: 'content',
        label: 'Contenido',
        placeholder: 'Escribe el contenido de esta sección...',
        rows: 4,
        width: 'full',
      },
    ],
  },
}
