import type { WireId } from '@/core/wire'

/** One question of a template. */
export interface DocumentTemplateField {
  id: WireId
  /** Under which its answer is kept; "foto" asks for a photo. */
  field_key: string
  label: string
  placeholder?: string | null
  field_type?: 'text' | 'textarea' | 'number' | 'date' | 'email' | 'phone' | 'select'
  is_required?: boolean
  min_length?: number | null
  max_length?: number | null
  validation_regex?: string | null
  options?: { value: string; label: string }[] | null
  default_value?: string | null
  field_group?: string | null
}

/** A document that a store makes from a customer's answers. */
export interface DocumentTemplate {
  id: WireId
  name?: string
  description?: string | null
  /** Its questions, in order. */
  fields?: DocumentTemplateField[]
  /** The option of a product that names this keyword asks for the answers. */
  metadata?: { trigger_keyword?: string | null }
}

/** A document that was made for one item of an order. */
export interface GeneratedDocument {
  id: WireId
  order_item_id: WireId
  pdf_url?: string | null
  template_name?: string | null
  store_name?: string | null
  store_slug?: string | null
  order_invoice_number?: WireId | null
  completed_at?: string | null
  created_at?: string
}

export interface Cv {
  id: WireId
  name?: string | null
  template_name?: string | null
  status?: string | null
  /** An address of its own, or a path of this site. */
  pdf_url?: string | null
  last_generated_at?: string | null
  updated_at?: string | null
  created_at?: string
}

/** Answers by the key of their question; a photo is a data URL. */
export type FieldValues = Record<string, string>
