/*
 * Turns the deck's flags and the user's preference into notices, each with its own condition, so
 * several can show at once.
 */
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { DeckState, MusicDeck } from './MusicDeck'
import type { SourceChoice } from './useMusicSource'

/** Says why the music doesn't play as it should, and offers a way out. */
export function PlayerNotices({
  deck,
  state,
  source,
}: {
  deck: MusicDeck
  state: DeckState
  /**
   * What the user prefers, while `state.source` is what the deck plays. They differ when 'local'
   * is preferred but no files have been picked since the page loaded.
   */
  source: SourceChoice
}) {
  // Looks at the list alone, not at the current index. The autoplay and mute notices need a song
  // to act on; the preference and failure notices show with an empty list too.
  const hasTrack = state.tracks.length > 0
  return (
    <>
      {hasTrack && state.isBlocked && !state.isPlaying && (
        <Notice title="Tu navegador bloqueó el autoplay. Presiona para activar.">
          <Button size="small" className="mt-2" onClick={() => void deck.resume()}>
            Activar reproducción
          </Button>
        </Notice>
      )}
      {state.source === 'app' && source.preferred === 'local' && (
        <Notice>
          Tu preferencia es Tu música, pero tras recargar no se pueden restaurar archivos locales.
          Reproduciendo TarvoQOR hasta que elijas archivos.
          <Button size="small" className="mt-2 flex" onClick={() => source.pick(source.pickMode)}>
            Elegir archivos
          </Button>
        </Notice>
      )}
      {hasTrack && state.isMuted && (
        <Notice title="Reproduciendo en silencio por política del navegador.">
          <Button size="small" className="mt-2" onClick={() => deck.unmute()}>
            Activar sonido
          </Button>
        </Notice>
      )}
      {state.hasFailed && <Notice tone="bad" title="Error cargando playlist" />}
    </>
  )
}
