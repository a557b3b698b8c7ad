/*
 * Shows the music card and keeps the playback engine in step with it. One deck per mount holds the
 * playing state outside React; the component subscribes to it and hands deck, state and source
 * choice down to the notices, chooser and controls, whose presses go back to the deck. Mounting
 * starts the platform's list from the saved place, and unmounting discards the deck. A second
 * effect passes a short summary up to the parent.
 */
import { Music, X } from 'lucide-react'
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { ListSkeleton } from '@/ui/Skeleton'
import { MusicDeck } from './MusicDeck'
import { PlayerControls } from './PlayerControls'
import { PlayerNotices } from './PlayerNotices'
import { readSavedMusic } from './preferences'
import type { MusicReport } from './RateMusicOverlay'
import { SourceChooser } from './SourceChooser'
import { useMusicSource } from './useMusicSource'

/** Plays the platform's list or the user's own files, for as long as it is shown. */
export function MusicPlayer({
  onClose,
  onReport,
}: {
  onClose: () => void
  onReport: (report: MusicReport) => void
}) {
  // The initializer function runs once per mount. Writing `new MusicDeck()` as the argument itself
  // would build another deck on each render.
  const [deck] = useState(() => new MusicDeck())
  const state = useSyncExternalStore(deck.subscribe, deck.getState)
  const source = useMusicSource(deck)
  const [isChoosing, setIsChoosing] = useState(false)
  // Undefined while the list is empty or the index lies outside it; the title's fallback and the
  // choice between controls and empty states rest on this.
  const track = state.tracks[state.index]

  useEffect(() => {
    // The platform's list starts even when the saved preference is 'local', since picked files
    // don't survive a reload.
    void deck.playPlatformList(readSavedMusic())
    return () => deck.discard()
  }, [deck])

  const { isPlaying: playing, volume, source: currentSource } = state
  const hasTrack = track !== undefined
  // Calls the newest `onReport` without making it a dependency, so a parent that passes a new
  // function on each render doesn't set off another report.
  const report = useEffectEvent(onReport)
  // Reports once on mount and again when one of the four values changes. The deck's position isn't
  // among them, so playback progress alone sends nothing.
  useEffect(
    () => report({ playing, volume, hasTrack, source: currentSource }),
    [playing, volume, hasTrack, currentSource],
  )

  return (
    <Card className="grid gap-3">
      <div className="flex items-center gap-3">
        <div className="min-w-0 flex-1">
          <h2 className="truncate text-section">{track?.title || 'Reproductor'}</h2>
          <button
            type="button"
            title="Seleccionar fuente de música"
            aria-expanded={isChoosing}
            onClick={() => setIsChoosing(!isChoosing)}
            className="-my-1 min-h-8 text-note font-semibold text-accent"
          >
            {currentSource === 'local' ? 'Tu música' : 'TarvoQOR'}
          </button>
        </div>
        <IconButton label="Cerrar" icon={<X />} onClick={onClose} />
      </div>
      <PlayerNotices {...{ deck, state, source }} />
      {isChoosing && (
        <SourceChooser
          source={source}
          onChoose={(chosen) => {
            // Closing the chooser doesn't remove the file input, which is rendered outside it;
            // `choose('local')` still needs that input to open the picker.
            setIsChoosing(false)
            source.choose(chosen)
          }}
        />
      )}
      {source.fileInput}
      {hasTrack ? (
        <PlayerControls {...{ deck, state }} />
      ) : state.isLoading ? (
        <ListSkeleton rows={2} />
      ) : source.preferred === 'local' ? (
        <EmptyState
          icon={<Music />}
          title="Selecciona archivos de audio para reproducir."
          action={<Button onClick={() => source.pick(source.pickMode)}>Elegir archivos</Button>}
        >
          Selecciona Carpeta o Canción. Por limitación del navegador, debes elegir los archivos de
          nuevo si recargas la app.
        </EmptyState>
      ) : (
        <EmptyState
          icon={<Music />}
          title="No hay canciones en la lista."
          action={<Button onClick={() => void deck.playPlatformList()}>Reintentar</Button>}
        >
          Agrega archivos .mp3 en backend/music/.
        </EmptyState>
      )}
    </Card>
  )
}
