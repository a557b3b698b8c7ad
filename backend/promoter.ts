/*
 * Defines an empty state and a family without any routes.
 */
import type { Family } from './backend.ts'

export interface PromoterState {}

export const promoterState = (): PromoterState => ({})

export const promoter: Family = {}
