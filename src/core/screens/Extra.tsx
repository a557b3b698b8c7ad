import { type ReactNode, Suspense, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { Boundary } from '@/ui/Boundary'
import { useTimeout } from '@/ui/useTimeout'
import { whenIdle } from './whenIdle'

const AGAIN_MS = 30_000

/** A till or a kitchen stays on one page all day, and a bad line may have lost the code. */
function TryLater({ onDue }: { onDue: () => void }) {
  useTimeout(AGAIN_MS, onDue)
  return null
}

/** Something the page can do without: it comes after the screen, and leaves for a while if it breaks. */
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
