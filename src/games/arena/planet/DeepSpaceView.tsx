/*
 * Reads the planets of the universe and, once they are there, draws them on a canvas that fills
 * the window, with a radar and a panel for the chosen target. One Universe object holds the
 * planets and the camera. Gestures and radar jumps change that camera directly, and the next
 * animation frame shows the result on both canvas and radar. React's state holds just the target,
 * so flying around causes no render.
 */
import { useQuery } from '@tanstack/react-query'
import { X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { fitCanvas } from '@/core/canvas/fitCanvas'
import { useAnimationFrame } from '@/core/canvas/useAnimationFrame'
import { IconButton } from '@/ui/IconButton'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import type { UniversePlanet } from '../planetRecords'
import { useGestures } from '../play/useGestures'
import { WholeScreen } from '../play/WholeScreen'
import { planetQueries } from './queries'
import type { PlacedPlanet } from './space/placement'
import { RadarBox, showCamera } from './space/RadarBox'
import { TargetPanel } from './space/TargetPanel'
import { Universe } from './Universe'

/** Darker from the middle outwards, up to a radius of the window's width. */
const SHADE =
  'radial-gradient(circle 100vw, rgb(8 12 24 / 0), rgb(4 6 16 / 0.4) 60%, rgb(0 0 0 / 0.9))'

/** The planets of other players, to fly between and to attack. */
export function DeepSpaceView({ onClose }: { onClose: () => void }) {
  // Cached planets never count as stale, so opening the view again or returning to the window
  // doesn't read them anew. A running Universe wouldn't take up a new list anyway.
  const read = useQuery({ ...planetQueries.universe, staleTime: Infinity })
  return (
    <WholeScreen onClose={onClose} className="bg-[#060a12]!">
      {read.data ? (
        <Space planets={read.data} />
      ) : (
        <div className="grid size-full place-content-center p-6 text-center">
          {hasFailed(read) ? (
            <ReadFailure read={read} failure="No pudimos leer la red estelar" />
          ) : (
            <p role="status" className="text-soft">
              Sincronizando con la red estelar...
            </p>
          )}
        </div>
      )}
      <header className="pointer-events-none absolute inset-x-0 top-0 flex items-start gap-3 p-4">
        <div className="grow">
          <h1 className="text-section font-extrabold">ESPACIO PROFUNDO</h1>
          <p className="text-note text-soft">Navegación Táctica 3D — Ejes X·Y·Z</p>
        </div>
        <IconButton label="Cerrar" icon={<X />} onClick={onClose} className="pointer-events-auto" />
      </header>
    </WholeScreen>
  )
}

/**
 * Mounted only when the planets have been read, as the Universe is built from them on the first
 * render.
 */
function Space({ planets }: { planets: UniversePlanet[] }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const radar = useRef<HTMLDivElement>(null)
  // Built once: a later change of `planets` has no effect while this component stays mounted.
  const [universe] = useState(() => new Universe(planets))
  /** A target that is chosen again gets a new panel, without its earlier reports. */
  const [target, setTarget] = useState<{ planet: PlacedPlanet; round: number }>()
  // The round is the panel's key. The same planet chosen twice goes from round 1 to 2, which
  // mounts a fresh panel. After a close the count starts at 1 again, which does no harm because
  // the old panel is gone by then.
  const select = (planet: PlacedPlanet) =>
    setTarget((last) => ({ planet, round: (last?.round ?? 0) + 1 }))
  const { camera } = universe

  useEffect(
    () => fitCanvas(canvas.current!, (width, height) => universe.resize({ width, height })),
    [universe],
  )
  // These change the camera and draw nothing themselves; the frame loop below picks the change up.
  useGestures(canvas, {
    onPan: (dx, dy) => camera.pan(dx, dy),
    onPinch: (before, now) => camera.pinch(before, now),
    onWheel: (turn) => camera.turnWheel(turn),
  })
  useAnimationFrame(() => {
    universe.draw(canvas.current!.getContext('2d')!)
    showCamera(radar.current!, camera)
  })

  return (
    <>
      <canvas
        ref={canvas}
        // A background of the page: painted in each frame, it would take most of its time.
        style={{ background: SHADE }}
        aria-label="Planetas"
        onClick={({ nativeEvent: { offsetX: x, offsetY: y } }) => {
          // The offsets are measured from the canvas's own corner, in CSS pixels. A press that
          // hits no planet keeps the present target.
          const planet = universe.planetAt({ x, y })
          if (planet) select(planet)
        }}
        className="size-full cursor-grab data-grabbed:cursor-grabbing"
      />
      <div className="absolute top-20 left-4">
        <RadarBox
          ref={radar}
          planets={universe.planets}
          selected={target?.planet.id}
          onJump={(planet) => {
            // The radar does both: it moves the camera to the planet and opens its panel, whereas
            // a press on the canvas leaves the camera where it is.
            camera.jumpTo(planet)
            select(planet)
          }}
        />
      </div>
      <p className="pointer-events-none absolute inset-x-4 bottom-4 text-center text-note text-soft">
        Arrastra: mover X·Y — Rueda/Pellizco: avanzar en Z — Click en radar: navegar
      </p>
      {target && (
        <TargetPanel
          key={target.round}
          planet={target.planet}
          onClose={() => setTarget(undefined)}
        />
      )}
    </>
  )
}
