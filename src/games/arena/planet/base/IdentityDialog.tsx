/*
 * Shows what the planet is: its biome, coordinates, seed and texts, all taken from the state that
 * the caller has read. It also lets the player upload a picture, after which the planet's state is
 * read again. The map, the glossary and the move are only buttons here: the caller opens them, and
 * they appear once the command centre has reached the mapping level.
 */
import { BookOpen, ImageUp, Map, Move } from 'lucide-react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useWrite } from '@/core/writes/useWrite'
import type { PlanetState } from '@/games/arena/planetRecords'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { FileButton } from '@/ui/fields/FileButton'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { PlanetPicture } from '../art/PlanetPicture'
import { uploadPlanetImage } from '../calls'
import { planetQueries } from '../queries'

/** From this level on, the command centre shows the whole planet and the base can be moved. */
const MAPPING_LEVEL = 2

export function IdentityDialog({
  state,
  onMap,
  onGlossary,
  onMove,
  ...control
}: DialogControl & {
  state: PlanetState
  /**
   * This and the next two callbacks can be reached only through buttons that depend on the command
   * centre's level.
   */
  onMap: () => void
  onGlossary: () => void
  onMove: () => void
}) {
  const { planet, buildings } = state
  const { settlement_x: x, settlement_y: y } = planet
  // An empty biome falls through to the terrain, too, hence `||`. If both are missing, the badge
  // reads UNKNOWN, while the picture falls back to its own default, the cybernetic planet.
  const biome = planet.settlement_biome || planet.terrain_type
  // Undefined when the state has no list of buildings or no command centre is in it. Then only the
  // upload button is shown: level 1 gives the same result, and level 2 adds the other three
  // buttons.
  const command = buildings?.find(({ type }) => type === 'command_center')
  // After a lost answer the picture is simply sent again.
  const upload = useWrite<File>({
    send: uploadPlanetImage,
    refreshes: [planetQueries.state.queryKey],
    failure: null,
    // The failure is told in an alert, so `failure` above carries no text of its own.
    onFailure: () => window.alert('Error al subir la imagen'),
  })
  return (
    <Dialog {...control} title="IDENTIDAD DEL MUNDO">
      <div className="grid gap-4">
        <div className="flex items-center gap-4">
          <PlanetPicture biome={biome} className="block size-24 shrink-0" />
          <div className="grid min-w-0 justify-items-start gap-1">
            <Badge tone="accent">{(biome || 'unknown').toUpperCase()}</Badge>
            <h3 className="font-bold">CARTOGRAFÍA PLANETARIA</h3>
            <p className="text-soft">
              Coordenadas: Sector [{x}, {y}]
            </p>
          </div>
        </div>
        <p>{planet.description}</p>
        <dl className="grid grid-cols-[1fr_auto] gap-1 rounded-field bg-raised p-3">
          <dt className="text-soft">SEMILLA</dt>
          <dd className="text-right font-semibold">{planet.seed}</dd>
          <dt className="text-soft">COORDENADAS</dt>
          <dd className="text-right font-semibold">
            SECTOR [{x}, {y}]
          </dd>
        </dl>
        <div className="rounded-field border border-line p-3">
          <h3 className="text-note font-semibold text-soft">VISUAL GENERATION PROMPT</h3>
          <p className="wrap-anywhere">{planet.visual_prompt}</p>
        </div>
        <div className="grid grid-cols-2 gap-2">
          <FileButton
            accept="image/*"
            size="normal"
            icon={<ImageUp />}
            isBusy={upload.isRunning}
            onPick={(file) => void upload.run(file)}
          >
            PAISAJE
          </FileButton>
          {command && command.level >= MAPPING_LEVEL && (
            <>
              <Button look="quiet" icon={<Map />} onClick={onMap}>
                MAPA DEL MUNDO
              </Button>
              <Button look="quiet" icon={<BookOpen />} onClick={onGlossary}>
                GLOSARIO
              </Button>
              <Button look="quiet" icon={<Move />} onClick={onMove}>
                MOVER BASE
              </Button>
            </>
          )}
        </div>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          CERRAR
        </Button>
      </DialogActions>
    </Dialog>
  )
}
