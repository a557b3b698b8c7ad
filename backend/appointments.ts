import type { Family } from './backend.ts'

export interface AppointmentsState {}

export const appointmentsState = (): AppointmentsState => ({})

export const appointments: Family = {}
