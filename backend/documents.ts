import type { Family } from './backend.ts'

export interface DocumentsState {}

export const documentsState = (): DocumentsState => ({})

export const documents: Family = {}
