import { createContext, type ReactNode } from 'react'

/** The frame's way to sign in again, which every `Form` offers without being left. */
export const SignInAgain = createContext<ReactNode>(null)
