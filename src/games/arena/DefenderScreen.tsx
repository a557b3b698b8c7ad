/*
 * Shows the defender game's menu or the part chosen from it, with one `mode` state deciding which.
 * The parts other than the menu are loaded lazily under a shared spinner. They return through
 * `toMenu`, which the page's button, the game's `onLeave` and the back step all use. A planet's
 * defence runs in the same game as solo play and differs by a flag.
 */
import { usePrefetchQuery } from '@tanstack/react-query'
import { ArrowLeft } from 'lucide-react'
import { Suspense, useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { GameRoom } from '@/games/rooms/GameRoom'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { PageSpinner } from '@/ui/Spinner'
import { DefenderMenu } from './defence/DefenderMenu'
import type { DefenderMode } from './defence/modes'
import { defenderQueries } from './defence/queries'
import { useBackStep, useNoOldSteps } from './play/useBackStep'

/**
 * The lazy parts are declared outside the component, so their identity stays the same between
 * renders and an open part isn't mounted anew.
 */
const DefenderGame = lazyPart(() => import('./defence/DefenderGame').then((m) => m.DefenderGame))
const PlanetHub = lazyPart(() => import('./planet/PlanetHub').then((m) => m.PlanetHub))
const Ranking = lazyPart(() => import('./defence/Ranking').then((m) => m.Ranking))
const Laboratory = lazyPart(() => import('./defence/Laboratory').then((m) => m.Laboratory))
const Glossary = lazyPart(() => import('./defence/Glossary').then((m) => m.Glossary))

/** The start page of the Revavuzu: its menu, and what the menu opens. */
export function DefenderScreen() {
  const [mode, setMode] = useState<DefenderMode>('menu')
  const [isPlanetDefense, setIsPlanetDefense] = useState(false)
  // Levels and ranking start loading while the player is still in the menu.
  usePrefetchQuery(defenderQueries.levels)
  usePrefetchQuery(defenderQueries.ranking)
  // Clearing the flag matters: otherwise a solo game chosen after a planet's defence would start
  // as another defence.
  const toMenu = () => {
    setIsPlanetDefense(false)
    setMode('menu')
  }
  const defendPlanet = () => {
    setIsPlanetDefense(true)
    setMode('solo')
  }
  // The solo game gets `onLeave` to leave by itself, so the page adds no button above it.
  const hasWayBack = mode !== 'menu' && mode !== 'solo'
  useNoOldSteps()
  useBackStep(mode !== 'menu', toMenu)

  return (
    <GameRoom light="#3a1420" className={cx('max-w-5xl', mode === 'solo' && 'xl:max-w-none')}>
      {hasWayBack && (
        <Button look="plain" icon={<ArrowLeft />} className="self-start px-0!" onClick={toMenu}>
          Volver al menú
        </Button>
      )}
      <Suspense fallback={<PageSpinner />}>
        {mode === 'menu' && <DefenderMenu onChoose={setMode} />}
        {mode === 'solo' && <DefenderGame isPlanetDefense={isPlanetDefense} onLeave={toMenu} />}
        {mode === 'planet' && <PlanetHub onDefend={defendPlanet} />}
        {mode === 'ranking' && <Ranking />}
        {mode === 'lab' && <Laboratory />}
        {mode === 'glosario' && <Glossary />}
      </Suspense>
    </GameRoom>
  )
}
