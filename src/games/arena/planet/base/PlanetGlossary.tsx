import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { iconOf, PlanetBiomes } from '../vocabulary'

const BUILDINGS = [
  ['La Forja', 'convierte materiales en aleaciones, piezas, vehículos y edificios.'],
  ['Radar', 'cada nivel sigue una expedición más y encuentra cosas más raras.'],
  ['Investigación', 'mejora todo el planeta, hasta el nivel 5 de cada proyecto.'],
  ['Nodo de minería', 'produce DataCoins mientras el almacén tenga lugar.'],
]
const EXPLORATION = [
  ['Adyacencia', 'solo se exploran sectores que tocan uno completo por un lado.'],
  ['Vehículos', 'cada expedición ocupa uno hasta que reclamas su resultado.'],
  ['Hostilidad', 'a más ⬟, más puede fallar la expedición y más trae si vuelve.'],
  ['Eficiencia', 'baja con los días; el mantenimiento la devuelve al 100%.'],
]
const RESOURCES = [
  ['Materiales base', ['scrap', 'vazeduri_red', 'cryon_blue', 'aurum_yellow']],
  ['Aleaciones y chips', ['violet_alloy', 'emerald_glass', 'logic_circuit', 'quantum_chip_v1']],
  ['Flota', ['scout_vehicle_v1', 'orbital_satellite_v1', 'fighter_ship_v1', 'defense_frigate_v1']],
] as const
const NAMES: Record<string, string> = {
  scrap: 'Chatarra',
  vazeduri_red: 'Vazeduri rojo',
  cryon_blue: 'Cryon azul',
  aurum_yellow: 'Aurum amarillo',
  violet_alloy: 'Aleación violeta',
  emerald_glass: 'Vidrio esmeralda',
  logic_circuit: 'Circuito lógico',
  quantum_chip_v1: 'Chip cuántico',
  scout_vehicle_v1: 'Vehículo explorador',
  orbital_satellite_v1: 'Satélite de escaneo',
  fighter_ship_v1: 'Nave de ataque',
  defense_frigate_v1: 'Nave de defensa',
}
const BIOMES = [
  ['volcanic', 'Más DataCoins por hora. Abunda el vazeduri rojo.'],
  ['cybernetic', 'Más potencia de minado. Abunda el aurum amarillo.'],
  ['crystal', 'Más lugar en el almacén. Hay aurum amarillo y cryon azul.'],
  ['wasteland', 'Construir cuesta menos. Casi todo es chatarra.'],
] as const

const Lines = ({ of: lines }: { of: string[][] }) => (
  <ul className="grid gap-1.5">
    {lines.map(([name, text]) => (
      <li key={name} className="text-soft">
        <b className="text-ink">{name}:</b> {text}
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
        <div className="grid gap-3 sm:grid-cols-3">
          {RESOURCES.map(([title, keys]) => (
            <div key={title}>
              <h4 className="text-note font-semibold text-soft">{title}</h4>
              <ul>
                {keys.map((key) => (
                  <li key={key}>
                    {iconOf(key)} {NAMES[key]}
                  </li>
                ))}
              </ul>
            </div>
          ))}
        </div>
      </section>
      <section>
        <h3>Biomas y efectos</h3>
        <div className="grid gap-2 sm:grid-cols-2">
          {BIOMES.map(([biome, text]) => {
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
