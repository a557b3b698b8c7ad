/*
 * Adds nothing to the back end: state and family are both empty.
 */
import type { Family } from './backend.ts'

export interface FiresPaymentsState {}

export const firesPaymentsState = (): FiresPaymentsState => ({})

export const firesPayments: Family = {}
