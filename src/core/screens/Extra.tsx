import { type ReactNode, Suspense, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { Boundary } from '@/ui/Boundary'
import { useTimeout } from '@/ui/useTimeout'
import { whenIdle } from './whenIdle'

const AGAIN_MS = 30_000

/** Loads a broken extra again later: a till or a kitchen shows one page all day. */
function TryLater({ onDue }: { onDue: () => void }) {
  useTimeout(AGAIN_MS, onDue)
  return null
}

/** A part that the page can do without. It loads after the screen, and rests if it breaks. */
export function Extra({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const [isDue, setIsDue] = useState(false)
  const [tries, setTries] = useState(0)
  useEffect(() => whenIdle(() => setIsDue(true)), [])
  return (
    <Boundary
      fallback={() => <TryLater onDue={() => setTries(tries + 1)} />}
      resetKey={`${pathname} ${tries}`}
    >
      <Suspense>{isDue && children}</Suspense>
    </Boundary>
  )
}
