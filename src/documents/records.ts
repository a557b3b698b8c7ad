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
}

/** Answers by the key of their question; a photo is a data URL. */
export type FieldValues = Record<string, string>
