/*
 * Plain shapes for booking a store's service: who gives it, when, and the slot asked for.
 */
import type { WireId } from '@/core/wire'

export interface AppointmentStaff {
  id: WireId
  display_name?: string | null
  username?: string | null
}

export interface AppointmentSlot {
  start_at: string
  end_at: string
}

export interface HoldRequest {
  staff_id: WireId
  service_product_id: WireId
  start_at: string
}
