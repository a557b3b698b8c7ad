/*
 * Offers the two sources and, once the user's own music is preferred, how to pick it. Pressed
 * states come from the source choice passed in, so nothing is stored here.
 */
import { Button } from '@/ui/Button'
import type { MusicSource } from './preferences'
import { canPickFolders, type SourceChoice } from './useMusicSource'

/** Asks whether to play the platform's music or the user's own. */
export function SourceChooser({
  source: { preferred, pickMode, pick },
  onChoose,
}: {
  /**
   * `pick` opens the file dialog at once and leaves this panel open. Browsers open such a dialog
   * only on a user's action, so it has to be called straight from the click.
   */
  source: SourceChoice
  /**
   * Goes through the parent, which closes this panel before it applies the choice. Pressing the
   * source already preferred applies it again, which for 'local' reopens the picker.
   */
  onChoose: (source: MusicSource) => void
}) {
  // One flag sets both the look and `aria-pressed`, so they can't disagree. `as const` keeps
  // 'main' and 'quiet' as literal types instead of a plain string.
  const choice = (isChosen: boolean) =>
    ({ look: isChosen ? 'main' : 'quiet', 'aria-pressed': isChosen }) as const
  // Where folders can't be picked, the mode may still be 'folder', its default; the picker then
  // takes several files instead.
  return (
    <fieldset className="grid gap-3 rounded-field bg-raised p-4">
      <legend className="float-left text-note font-medium text-soft">Fuente de sonido</legend>
      <div className="grid grid-cols-2 gap-3">
        <Button {...choice(preferred === 'app')} onClick={() => onChoose('app')}>
          TarvoQOR
        </Button>
        <Button {...choice(preferred === 'local')} onClick={() => onChoose('local')}>
          Tu música
        </Button>
      </div>
      {preferred === 'local' && (
        <div className="grid grid-cols-2 gap-3">
          <Button
            {...choice(pickMode === 'folder')}
            title="Elegir carpeta con varias canciones"
            disabled={!canPickFolders}
            onClick={() => pick('folder')}
          >
            Carpeta
          </Button>
          <Button
            {...choice(pickMode === 'single')}
            title="Elegir una canción"
            onClick={() => pick('single')}
          >
            Canción
          </Button>
        </div>
      )}
      {preferred === 'local' && !canPickFolders && (
        <p className="text-note text-soft">
          En este navegador (p.ej. Telegram/Android) la selección de carpeta puede no estar
          disponible. Usa Canción o el selector múltiple.
        </p>
      )}
    </fieldset>
  )
}
