import type { WireId } from '@/core/wire'

export type FieldType = 'text' | 'textarea' | 'number' | 'date' | 'email' | 'phone' | 'select'

/** One question of a template. */
export interface DocumentTemplateField {
  id: WireId
  /** The name of its answer; "foto" asks for a photo. */
  field_key: string
  label: string
  placeholder?: string | null
  field_type?: FieldType
  is_required?: boolean
  min_length?: number | null
  max_length?: number | null
  validation_regex?: string | null
  options?: { value: string; label: string }[] | null
  default_value?: string | null
  field_group?: string | null
}

export type PageFormat = 'letter' | 'a4'
export type DocumentFont = 'arial' | 'times_new_roman' | 'courier_new' | 'roboto'

export interface DocumentPdfLayout {
  page_format: PageFormat
  margin_top_mm: number
  margin_bottom_mm: number
  margin_left_mm: number
  margin_right_mm: number
}

/** A document that a store makes from a customer's answers. */
export interface DocumentTemplate {
  id: WireId
  store_id?: WireId
  name?: string
  description?: string | null
  /** "google_docs"; any other value counts as HTML. */
  source_type?: string
  source_url?: string | null
  price_usdt?: number | string
  is_active?: boolean
  /** The questions, in order. */
  fields?: DocumentTemplateField[]
  /** The back end keeps more keys here, and an edit must send them back. */
  metadata?: {
    /** An option of a product with this keyword in its name opens the form. */
    trigger_keyword?: string | null
    font_family?: DocumentFont
    pdf_layout?: Partial<DocumentPdfLayout>
  }
}

export type DocumentTemplateBody = Required<
  Pick<
    DocumentTemplate,
    'name' | 'description' | 'source_type' | 'source_url' | 'price_usdt' | 'metadata'
  >
>
export type DocumentFieldBody = Required<
  Omit<DocumentTemplateField, 'id' | 'field_key' | 'default_value' | 'field_group'>
>

/** A document that was made for one item of an order, or by the store as a test. */
export interface GeneratedDocument {
  id: WireId
  order_item_id?: WireId | null
  status?: 'pending' | 'completed' | 'failed'
  /** Empty while there is no file. */
  pdf_url?: string | null
  template_name?: string | null
  store_name?: string | null
  store_slug?: string | null
  customer_name?: string | null
  customer_email?: string | null
  order_invoice_number?: WireId | null
  completed_at?: string | null
  created_at?: string
  /** Its answers, which tell it from others of the same template. */
  answers?: string[] | null
}

/** The first two answers, which tell a document from others of its template. */
export const writtenIn = ({ answers }: Pick<GeneratedDocument, 'answers'>): string =>
  (answers ?? []).slice(0, 2).join(' · ')

/** Answers by the key of their question; a photo is a data URL. */
export type FieldValues = Record<string, string>
