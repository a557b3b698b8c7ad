/*
 * Adds no routes, and its state is an empty object.
 */
import type { Family } from './backend.ts'

export interface PayoutsState {}

export const payoutsState = (): PayoutsState => ({})

export const payouts: Family = {}
