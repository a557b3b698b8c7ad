/*
 * Hands its children back unchanged, with no context or element around them.
 */
import type { ReactNode } from 'react'

export const TutorialProvider = ({ children }: { children: ReactNode }) => children
