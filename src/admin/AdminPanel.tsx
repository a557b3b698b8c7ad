import { useEffect, useEffectEvent, useRef } from 'react'
import { Navigate, Route, Routes } from 'react-router'
import { paths } from '@/core/links/paths'
import { watchRefusedRights } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { SectionBar } from './console/SectionBar'
import { SectionContent } from './console/SectionContent'
import { SECTIONS } from './console/sections'

/** Reads the user's roles again once a right is refused, as they may have changed meanwhile. */
function useCurrentRoles(): void {
  const { refreshUser } = useAuth()
  const isReading = useRef(false)
  const readRoles = useEffectEvent(async () => {
    // Reading the roles may be refused as well, and must not start another read.
    if (isReading.current) return
    isReading.current = true
    await refreshUser()
    isReading.current = false
  })
  useEffect(() => watchRefusedRights(() => void readRoles()), [])
}

/** The console of the platform's staff. It shows one section at a time. */
export function AdminPanel() {
  const { isAdmin } = useAuth()
  useCurrentRoles()
  if (!isAdmin()) return <Navigate replace to={paths.games} />
  return (
    <div className="[--console-top:calc(var(--bar-top)+var(--section-bar))] [--section-bar:4.5rem]">
      <SectionBar />
      <div className="pt-4">
        <Routes>
          {SECTIONS.map(({ path }) => (
            <Route
              key={path}
              {...(path ? { path } : { index: true })}
              // With a key of its own, a section shows its spinner at once instead of the last section.
              element={<SectionContent key={path} path={path} />}
            />
          ))}
        </Routes>
      </div>
    </div>
  )
}
