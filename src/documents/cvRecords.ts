import type { WireId } from '@/core/wire'

type Texts<Key extends string> = Partial<Record<Key, string>>

export type CvPersonal = Texts<
  | 'name'
  | 'cedula'
  | 'birth_date'
  | 'civil_status'
  | 'nationality'
  | 'phone'
  | 'email'
  | 'phone2'
  | 'address'
> & {
  /** A data URL; null after it was removed. */
  photo?: string | null
}

export type CvSectionId = keyof typeof CV_SECTION_TITLES

export interface CvSectionSetting {
  /** Only `false` hides the section. */
  enabled?: boolean
  title?: string
}

export type CvSkill = Texts<'name' | 'level'>

export interface CvData {
  personal?: CvPersonal
  profile?: string
  experience?: Texts<'company' | 'position' | 'start_date' | 'end_date' | 'description'>[]
  education?: Texts<'institution' | 'degree' | 'start_date' | 'end_date'>[]
  skills?: (CvSkill | string)[]
  languages?: Texts<'name' | 'level'>[]
  references?: Texts<'name' | 'relationship' | 'phone'>[]
  customSections?: Texts<'title' | 'content'>[]
  sections?: Partial<Record<CvSectionId, CvSectionSetting>>
}

/** All values are CSS, except for the name of the page's size. */
export interface CvStyleConfig {
  primaryColor: string
  secondaryColor: string
  fontFamily: string
  fontSize: string
  pageFormat: string
}

export interface Cv {
  id: WireId
  name?: string | null
  template_id?: WireId | null
  template_name?: string | null
  status?: string | null
  cv_data?: CvData | null
  style_config?: CvStyleConfig | null
  /** A full address, or a path of this site. */
  pdf_url?: string | null
  last_generated_at?: string | null
  updated_at?: string | null
  created_at?: string
  /** A CV that was made for an order is handed over by the store. */
  store_id?: WireId | null
  order_id?: WireId | null
}

/**
 * The person's name. All CVs have the same title, and parents make several. Some lists leave the
 * content out.
 */
export const personOf = ({ cv_data }: Cv) => cv_data?.personal?.name?.trim()

/** Everything that decides how a CV prints. */
export interface CvContent {
  cv_data: CvData
  template_id: Cv['template_id']
  style_config: CvStyleConfig
}

export interface CvTemplate {
  id: WireId
  name: string
  description?: string | null
  preview_image?: string | null
  is_premium?: boolean
  price_usdt?: number | string
  style?: string | null
  category?: string | null
  modifier_keyword?: string | null
  config?: { modifier_keyword?: string | null } | null
}

export const CV_SECTION_TITLES = {
  profile: 'Perfil Profesional',
  experience: 'Experiencia Laboral',
  education: 'Educación',
  skills: 'Habilidades',
  languages: 'Idiomas',
  references: 'Referencias Personales',
}

export const CV_SKILL_LEVELS = [
  { value: 'basic', label: 'Básico', percent: 25 },
  { value: 'intermediate', label: 'Intermedio', percent: 50 },
  { value: 'advanced', label: 'Avanzado', percent: 75 },
  { value: 'expert', label: 'Experto', percent: 100 },
]

export const CV_LANGUAGE_LEVELS = ['Nativo', 'Avanzado', 'Intermedio', 'Básico']

export const DEFAULT_CV_STYLE: CvStyleConfig = {
  primaryColor: '#2c3e50',
  secondaryColor: '#3498db',
  fontFamily: 'Arial, sans-serif',
  fontSize: '11pt',
  pageFormat: 'letter',
}

/** A skill may be stored as its name alone, or without a level. */
export const skillOf = (stored: CvSkill | string): CvSkill =>
  typeof stored === 'string'
    ? { name: stored, level: 'intermediate' }
    : { ...stored, level: stored.level || 'intermediate' }

export const contentOf = (cv: Cv): CvContent => ({
  cv_data: cv.cv_data ?? {},
  template_id: cv.template_id,
  style_config: { ...DEFAULT_CV_STYLE, ...cv.style_config },
})
