import { Minus, Plus } from 'lucide-react'
import { type CSSProperties, useEffect, useEffectEvent, useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { type MapContents, sceneOf } from './map/scene'
import type { TripMap } from './map/TripMap'
import type { LatLng } from './records'

export type { MapCameraView } from './map/scene'

export interface MapViewProps extends MapContents {
  /** The marker moves only when the point comes back as `pickedCoords`. */
  onPick?: (point: LatLng) => void
  /** Gives the map its size. By default it fills its parent. */
  className?: string
  style?: CSSProperties
}

/** The one map: a trip's ends, its driver and its route, or a pin to place. Its renderer loads late. */
export function MapView({ onPick, className = 'size-full', style, ...contents }: MapViewProps) {
  const container = useRef<HTMLDivElement>(null)
  const [map, setMap] = useState<TripMap | null>(null)
  const [trouble, setTrouble] = useState<'no-map' | 'no-streets' | null>(null)
  const scene = sceneOf(contents)

  const currentCentre = useEffectEvent(() => scene.centre)
  const pick = useEffectEvent((point: LatLng) => contents.pickEnabled && onPick?.(point))

  useEffect(() => {
    let made: TripMap | undefined
    let isGone = false
    loadRenderer()
      .then((Renderer) => {
        if (isGone || !container.current) return
        made = new Renderer(container.current, currentCentre(), {
          onTap: (point) => pick(point),
          onStreetsMissing: () => setTrouble('no-streets'),
        })
        setMap(made)
      })
      .catch((error: unknown) => {
        logFailure('No map:', error)
        setTrouble('no-map')
      })
    return () => {
      isGone = true
      made?.remove()
    }
  }, [])

  useEffect(() => map?.show(scene), [map, scene])

  return (
    <div
      className={cx(
        // Never as high as a phone held sideways: a finger on the map moves only the map, and
        // the page needs room to scroll.
        'relative isolate max-h-[52dvh] overflow-hidden rounded-card border border-line bg-raised',
        className,
      )}
      style={style}
    >
      {trouble === 'no-map' ? (
        <p
          role="status"
          className="absolute inset-0 grid place-items-center p-6 text-center text-soft"
        >
          No pudimos mostrar el mapa en este dispositivo. Puedes continuar sin él.
        </p>
      ) : (
        <div className={cx('absolute inset-0', !map && 'animate-pulse bg-line/40')}>
          <div ref={container} className="size-full" />
        </div>
      )}
      {map && (
        <div className="absolute top-2 right-2 grid rounded-field border border-line bg-panel">
          <IconButton isPlain label="Acercar" icon={<Plus />} onClick={() => map.zoomBy(1)} />
          <IconButton isPlain label="Alejar" icon={<Minus />} onClick={() => map.zoomBy(-1)} />
        </div>
      )}
      {trouble === 'no-streets' && (
        <p
          role="status"
          className="absolute inset-x-0 bottom-0 bg-panel px-3 py-1.5 text-note text-soft"
        >
          No pudimos cargar las calles del mapa.
        </p>
      )}
    </div>
  )
}

// Not by `loadCode`, which reloads the page on failure: the form around the map must stay.
const loadRenderer = async () => (await import('./map/TripMap')).TripMap
