/*
 * Shows the planet's manual, a dialog of fixed texts that needs no planet state. Three sections
 * share one list layout and take their entries from the guide. The biomes combine the sentences
 * written here with the name, bonus and colour from the shared vocabulary, so a change of those
 * appears here without an edit.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { BUILDINGS, EXPLORATION, RESOURCES } from '@/games/arena/planetGuide'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { PlanetBiomes } from '../vocabulary'

/**
 * The order is the order on screen. `as const` keeps each first entry as a literal, so the lookup
 * in `PlanetBiomes` is checked by the compiler: an unknown biome doesn't build.
 */
const BIOMES = [
  ['volcanic', 'Más DataCoins por hora. Abunda el vazeduri rojo.'],
  ['cybernetic', 'Más potencia de minado. Abunda el aurum amarillo.'],
  ['crystal', 'Más lugar en el almacén. Hay aurum amarillo y cryon azul.'],
  ['wasteland', 'Construir cuesta menos. Casi todo es chatarra.'],
] as const

/**
 * Takes pairs of name and text in the shape of `BUILDINGS`. The name is the key, so it must be
 * unique within a list.
 */
const Lines = ({ of: lines }: { of: typeof BUILDINGS }) => (
  <ul className="grid gap-1.5">
    {lines.map(([name, text]) => (
      <li key={name} className="text-soft">
        <b className="text-ink">{name}.</b> {text}
      </li>
    ))}
  </ul>
)

export const PlanetGlossary = (control: DialogControl) => (
  <Dialog {...control} width="wide" title="Manual de Operaciones Planetarias">
    <div className="grid gap-5 [&_h3]:mb-2 [&_h3]:text-section">
      <section>
        <h3>Infraestructura</h3>
        <Lines of={BUILDINGS} />
      </section>
      <section>
        <h3>Exploración</h3>
        <Lines of={EXPLORATION} />
      </section>
      <section>
        <h3>Recursos y refinería</h3>
        <Lines of={RESOURCES} />
      </section>
      <section>
        <h3>Biomas y efectos</h3>
        <div className="grid gap-2 sm:grid-cols-2">
          {BIOMES.map(([biome, text]) => {
            // `explored` must be a colour of six hex digits, because the card's background appends
            // 33 to it as opacity: 0x33 of 0xff is 51 of 255, or 20 %. A named colour or a short
            // hex form would make the background invalid.
            const { label, bonus, explored } = PlanetBiomes[biome]
            return (
              <div
                key={biome}
                style={{ borderColor: explored, background: `${explored}33` }}
                className="rounded-field border p-3"
              >
                <b>{label}</b> <span className="text-note text-coin">{bonus}</span>
                <p className="text-soft">{text}</p>
              </div>
            )
          })}
        </div>
      </section>
    </div>
    <DialogActions>
      <Button onClick={control.onClose}>ENTENDIDO</Button>
    </DialogActions>
  </Dialog>
)
