/*
 * Draws the landing's sections over a fixed star field, and places the live figures inside the
 * first view through a portal. That view lies outside this component's own markup, so it must
 * already hold an element with the id `live-figures` when this renders: createPortal throws on a
 * null target.
 */
import { useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { firstView } from './firstView'
import { BingoAtHome } from './landing/BingoAtHome'
import { ClosingCall } from './landing/ClosingCall'
import { DualEconomy } from './landing/DualEconomy'
import { FeatureTour } from './landing/FeatureTour'
import { LiveFigures } from './landing/LiveFigures'
import { ProductCarousel } from './landing/ProductCarousel'
import { TripleImpact } from './landing/TripleImpact'
import { useFirstViewLinks } from './landing/useFirstViewLinks'
import { SiteFooter } from './pages/SiteFooter'
import { LANDING_SKY, startStarField } from './sky/starField'

/** The sky is dimmed: its lights distract from the text. */
function StarfieldBackground() {
  const host = useRef<HTMLDivElement>(null)
  // The effect runs after mounting, when the ref is already set. What startStarField returns
  // becomes the effect's cleanup, run on unmounting.
  useEffect(() => startStarField(host.current!, LANDING_SKY), [])
  return (
    <div
      ref={host}
      aria-hidden
      className="pointer-events-none fixed inset-x-0 top-0 h-lvh overflow-hidden after:absolute after:inset-0 after:bg-base/50"
    />
  )
}

/** The landing below its first view, and the behaviour of that view. */
export function LandingPage() {
  useFirstViewLinks()
  return (
    <>
      <StarfieldBackground />
      {createPortal(<LiveFigures />, firstView().querySelector('#live-figures')!)}
      <div className="relative overflow-x-clip">
        <main className="grid grid-cols-1 gap-20 pt-16 lg:gap-32 lg:pt-28">
          <TripleImpact />
          <DualEconomy />
          <ProductCarousel />
          <FeatureTour />
          <BingoAtHome />
          <ClosingCall />
        </main>
        <SiteFooter />
      </div>
    </>
  )
}
