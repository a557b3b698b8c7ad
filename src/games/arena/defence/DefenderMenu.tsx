/*
 * Shows the ways into the game as a grid of cards, with the player's record below. A card that has
 * a mode reports it to the parent through `onChoose`, and a card without one navigates to the
 * story's page. The record and the hint about a waiting game are extras: the menu works before
 * they are known.
 */
import { useQuery } from '@tanstack/react-query'
import {
  BookOpen,
  FlaskConical,
  Globe,
  type LucideIcon,
  Package,
  Swords,
  ScrollText,
  Trophy,
} from 'lucide-react'
import { Link, useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { WayOutSideways } from '@/games/rooms/WayOutSideways'
import { buttonClass } from '@/ui/Button'
import { CardButton } from '@/ui/Card'
import type { DefenderMode } from './modes'
import { defenderQueries } from './queries'
import { useGameFromBefore } from './useLeftGame'

/**
 * The mode comes last because it is optional. The click handler sends every choice without one to
 * `paths.story`, so another page would need a change there too. The title serves as React's key
 * and must be unique.
 */
type Choice = [icon: LucideIcon, title: string, note: string, mode?: DefenderMode]

/** The choices of the menu. One without a mode opens a page of its own. */
const CHOICES: Choice[] = [
  [Swords, 'Jugar Solo', 'Defiende en modo clásico', 'solo'],
  [ScrollText, 'Modo Historia', 'El Despertar de Vazeduri'],
  [Globe, 'Mi Planeta', 'Gestiona tu base y recursos', 'planet'],
  [Trophy, 'Ranking', 'Top defensores globales', 'ranking'],
  [FlaskConical, 'Laboratorio', 'Mejora tus torres con 🔥', 'lab'],
  [BookOpen, 'Glosario', 'Guía técnica y de supervivencia', 'glosario'],
]

export function DefenderMenu({ onChoose }: { onChoose: (mode: DefenderMode) => void }) {
  const navigate = useNavigate()
  // Undefined until the score has been read, and the line with record and rank is left out for
  // that long.
  const score = useQuery(defenderQueries.score).data
  // Only the 'solo' card uses this: its usual note gives way to the one about a game waiting in
  // the pause.
  const hasLeftGame = useGameFromBefore(false) !== undefined
  return (
    <>
      <header className="relative isolate -mx-4 flex min-h-44 flex-col justify-end gap-1 overflow-hidden p-4 sm:mx-0 sm:min-h-72 sm:rounded-card sideways:min-h-36">
        <img
          src="/pictures/game-revavuzu.svg"
          alt=""
          className="absolute inset-0 -z-10 size-full object-cover object-right"
        />
        <span className="absolute inset-0 -z-10 bg-linear-to-t from-veil/90 to-transparent to-80%" />
        <div className="absolute top-2 left-2">
          <WayOutSideways />
        </div>
        <h1 className="text-title">TarvoQOR Revavuzu</h1>
        <p className="max-w-72 text-white/85">
          Defiende el servidor central de las amenazas digitales
        </p>
      </header>
      <div className="grid grid-cols-2 gap-3 lg:grid-cols-3">
        {CHOICES.map(([Icon, title, note, mode]) => (
          <CardButton
            key={title}
            onClick={() => (mode ? onChoose(mode) : void navigate(paths.story))}
            className="grid content-start gap-1"
          >
            <Icon className="mb-1 size-6 text-accent" />
            <span className="text-section">{title}</span>
            <span className="text-note text-soft">
              {mode === 'solo' && hasLeftGame ? 'Tu partida te espera en pausa' : note}
            </span>
          </CardButton>
        ))}
      </div>
      {score && (
        <p className="flex flex-wrap justify-center gap-x-6 text-soft [&_b]:text-ink">
          <span>
            Tu récord: <b>{score.waves_survived} oleadas</b>
          </span>
          <span>
            Posición: <b>#{score.rank}</b>
          </span>
        </p>
      )}
      <Link to={paths.inventory} className={buttonClass({ look: 'quiet' })}>
        <Package /> Inventario
      </Link>
    </>
  )
}
