/*
 * Defines an empty state and a family without any routes.
 */
import type { Family } from './backend.ts'

export interface PushState {}

export const pushState = (): PushState => ({})

export const push: Family = {}
