/*
 * Gives the backend a family with empty state and no routes.
 */
import type { Family } from './backend.ts'

export interface InboxState {}

export const inboxState = (): InboxState => ({})

export const inbox: Family = {}
