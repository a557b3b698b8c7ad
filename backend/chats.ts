/*
 * Gives the back end an empty chat state and a family without routes.
 */
import type { Family } from './backend.ts'

export interface ChatsState {}

export const chatsState = (): ChatsState => ({})

export const chats: Family = {}
