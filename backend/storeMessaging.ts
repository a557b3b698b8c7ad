/*
 * Supplies an empty state and an empty family, so it adds no routes.
 */
import type { Family } from './backend.ts'

export interface StoreMessagingState {}

export const storeMessagingState = (): StoreMessagingState => ({})

export const storeMessaging: Family = {}
