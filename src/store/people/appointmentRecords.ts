import type { WireId, WireNumber } from '@/core/wire'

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
  /** The held hour that this one replaces. */
  replaces_hold_id?: string
}

export interface Appointment {
  id: WireId
  service_name?: string | null
  status: string
  customer_name?: string | null
  staff_user_id?: WireId | null
  start_at: string
}

/** When a member of the staff can be booked. */
export interface AppointmentCalendar {
  id?: WireId
  /** The id of the staff row, not of the user. */
  staff_id: WireId
  role?: string | null
  max_days_ahead?: number | null
  default_slot_minutes?: number | null
  max_appointments_per_day?: number | null
  timezone?: string | null
  reminder_enabled?: boolean
  reminder_hours_before?: number[] | null
  reminder_message?: string | null
  schedules?: {
    /** 0 is Sunday. */
    weekday: WireNumber
    start_time?: string | null
    end_time?: string | null
    break_minutes_between_appointments?: number | null
  }[]
  blocked_dates?: { date?: string | null; reason?: string | null }[]
}
