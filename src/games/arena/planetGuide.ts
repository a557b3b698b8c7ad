// How a planet works. Both manuals use these texts: the planet's and the defence's.

type Entry = readonly [name: string, text: string]

/**
 * These sentences repeat rules as plain text: level 5 here is `MAX_RESEARCH_LEVEL` in
 * planetRules.ts, and a change there doesn't reach this line.
 */
export const BUILDINGS: Entry[] = [
  ['La Forja', 'Convierte materiales en aleaciones, piezas, vehículos y edificios.'],
  ['Radar', 'Cada nivel sigue una expedición más y encuentra cosas más raras.'],
  ['Investigación', 'Mejora todo el planeta, hasta el nivel 5 de cada proyecto.'],
  ['Nodo de minería', 'Produce DataCoins mientras el almacén tenga lugar.'],
]

/**
 * Touching by a side excludes the diagonals: a complete sector opens at most four neighbours.
 */
export const EXPLORATION: Entry[] = [
  ['Adyacencia', 'Solo se exploran sectores que tocan uno completo por un lado.'],
  ['Vehículos', 'Cada expedición ocupa uno hasta que reclamas su resultado.'],
  ['Hostilidad', 'A más ⬟, más puede fallar la expedición y más trae si vuelve.'],
  ['Eficiencia', 'Baja con los días; el mantenimiento la devuelve al 100%.'],
]

/**
 * The icons are typed into the sentences, not read from `PlanetItemIcons`, so an icon changed
 * there has to be changed here too.
 */
export const RESOURCES: Entry[] = [
  ['Materiales base', '⚙️ Chatarra, 🔥 vazeduri rojo, ❄️ cryon azul y ⚡ aurum amarillo.'],
  [
    'Aleaciones y chips',
    '🟣 Aleación violeta, 🟢 vidrio esmeralda, 🧠 circuito lógico y ⚛️ chip cuántico.',
  ],
  [
    'Flota',
    '🛰️ Vehículo explorador, 📡 satélite de escaneo, 🚀 nave de ataque y 🛡️ nave de defensa.',
  ],
]
