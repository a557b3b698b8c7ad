import { createContext, type ReactNode } from 'react'

/** What the frame gives to every `Form`: the way to sign in again without leaving it. */
export const SignInAgain = createContext<ReactNode>(null)
