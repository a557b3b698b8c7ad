/*
 * Invents a year of expenses month by month and replaces `rows.json` with them. For each row it
 * draws a store, a category, one of the category's things and an amount, while the month sets the
 * date and the occasion. The draws share one seeded sequence, so an added draw or a reordered list
 * changes the rows after it too.
 */
import { writeFileSync } from 'node:fs'
import { type MarketingExpense, MONTHS } from '../src/public_site/expenses/expenses.ts'

/**
 * Writes the rows of `/mercadeo`: `npx tsx scripts/marketingExpenses.ts`. Stores, brands and
 * amounts are invented, and the same each time.
 */
const ROWS = 1000
/**
 * Chosen by a store's rank, not by a draw, so a store keeps its brand in all its rows. Rank 2 is
 * `VARN KIDS`, and rank 6 starts again at the first.
 */
const BRANDS = ['VARN', 'VARN', 'VARN KIDS', 'VARN', 'VARN HOGAR', 'SIN MARCA']
/**
 * The order counts: a store's position in its place is its rank, which sets both its brand and how
 * often it is drawn.
 */
const PLACES = {
  caracas: [
    'PASEO LOS SAMANES',
    'TORRE MIRADOR',
    'GALERÍAS EL TURPIAL',
    'BULEVAR LA CAYENA',
    'CENTRO COMERCIAL ALTOS DEL CERRO AZUL',
    'PLAZA GUACAMAYA',
    'LOS APAMATES',
    'ESQUINA DEL RELOJ',
    'TERRAZAS DEL BUCARE',
  ],
  oriente: ['PUERTO CORAL', 'PASEO LAS PERLAS', 'BAHÍA SERENA', 'PLAZA MORICHAL', 'EL FARO'],
  barquisimeto: ['PLAZA CREPÚSCULO', 'LOS CARDONES', 'PASEO EL CUATRO', 'VALLE DORADO'],
  valencia: ['LOS NARANJALES', 'PASEO DEL LAGO', 'GALERÍAS CAMORUCO', 'PARQUE LA CEIBA'],
  maracay: ['CIUDAD FLOR', 'PASEO EL CACAO', 'LAS ORQUÍDEAS'],
  maracaibo: ['PLAZA RELÁMPAGO', 'COSTA DEL SOL', 'PASEO LA GAITA'],
  valera: ['SIETE LOMAS', 'PLAZA FRAILEJÓN'],
}
/** Each category's usual price in dollars, who is paid, and what for. */
const CATEGORIES: Record<string, [usd: number, paid: string, ...things: string[]]> = {
  'PAUTA ADS': [120, 'AGENCIA', 'ANUNCIOS EN REDES', 'PAUTA DE VIDEO', 'ANUNCIOS POR ZONA'],
  'PUBLICIDAD IMPRESA': [85, 'IMPRENTA', 'VOLANTES', 'PENDONES', 'HABLADORES DE PRECIO'],
  CONTENIDO: [70, 'PRODUCTORA', 'GRABACIÓN DE REELS', 'DISEÑO DE PUBLICACIONES'],
  FOTOGRAFO: [110, 'ESTUDIO', 'SESIÓN DE FOTOS', 'FOTOS DE CATÁLOGO'],
  PROMOTORAS: [90, 'AGENCIA', 'EQUIPO DE FIN DE SEMANA', 'ENTREGA DE MUESTRAS'],
  VINILES: [140, 'IMPRENTA', 'VINIL DE VITRINA', 'ROTULADO DE FACHADA'],
  CAMPAÑA: [260, 'AGENCIA', 'LANZAMIENTO DE COLECCIÓN', 'CONCURSO EN REDES'],
  RECURSOS: [35, 'OTROS', 'GLOBOS Y DECORACIÓN', 'BOLSAS DE REGALO'],
  'PUBLICIDAD PAGA': [180, 'MEDIOS', 'CUÑA DE RADIO', 'VALLA DIGITAL'],
  CARTONES: [45, 'IMPRENTA', 'CARTONES DE SORTEO', 'TARJETAS DE FIDELIDAD'],
  'ACTIVIDAD PUBLICITARIA': [210, 'PRODUCTORA', 'ANIMACIÓN EN TIENDA', 'DESFILE EN PASILLO'],
  PROMOTORA: [40, 'AGENCIA', 'JORNADA DE VOLANTEO'],
  CAMPAÑAS: [230, 'AGENCIA', 'CAMPAÑA REGIONAL'],
  RECURSO: [25, 'OTROS', 'REFRIGERIOS DEL EQUIPO'],
  ESMERILADO: [160, 'IMPRENTA', 'ESMERILADO DE PUERTAS'],
  INAUGURACIÓN: [620, 'PRODUCTORA', 'INAUGURACIÓN DE NUEVO ESPACIO'],
}
/** Each month's occasion, and its share of the year's rows in per cent. */
const SEASONS: [string, number][] = [
  ['REBAJAS DE ENERO', 5],
  ['SAN VALENTÍN', 7],
  ['CARNAVAL', 6],
  ['SEMANA SANTA', 6],
  ['DÍA DE LA MADRE', 10],
  ['DÍA DEL PADRE', 8],
  ['DÍA DEL NIÑO', 8],
  ['VACACIONES', 6],
  ['REGRESO A CLASES', 9],
  ['ANIVERSARIO', 8],
  ['VIERNES NEGRO', 12],
  ['NAVIDAD', 15],
]

/**
 * Must not be 0 or a multiple of the modulus below, or each draw would be 0.
 */
let seed = 2025
/**
 * Each draw replaces `seed` and lies between 0 and 1, both excluded, so an index made from it
 * stays inside its list. The product stays below 2^53 and is therefore exact. The first draw is
 * 97,748,775 / 2,147,483,647, about 0.046.
 */
const chance = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647
/** Picks from a list; the first items come up more often. */
const pick = <T>(list: T[]) => list[Math.floor(chance() ** 1.5 * list.length)]!

/**
 * Sorted by rank, so that the first store of each of the 7 places comes before any second one.
 * `pick` favours the front: a draw of 0.5 becomes 0.354, which is index 10 of the 30 stores.
 */
const stores = Object.entries(PLACES)
  .flatMap(([ubicacion, names]) => names.map((tiendaId, rank) => ({ tiendaId, ubicacion, rank })))
  .toSorted((a, b) => a.rank - b.rank)

const rows: MarketingExpense[] = []
for (const [month, [occasion, share]] of SEASONS.entries()) {
  // January's 5 per cent give 50 rows and December's 15 give 150. The shares add up to 100, so the
  // year has exactly `ROWS` rows.
  for (let count = 0; count < (ROWS * share) / 100; count++) {
    const { tiendaId, ubicacion, rank } = pick(stores)
    const [categoria, [usd, persona, ...things]] = pick(Object.entries(CATEGORIES))
    // The amount is 0.5 to 1.5 times the usual price, rounded to 0.05: a price of 85 and a draw of
    // 0.333 give 70.805, saved as 70.8. The thing is drawn before the amount, and swapping these
    // fields would change the sequence.
    rows.push({
      id: rows.length + 1,
      fecha: `2025-${String(month + 1).padStart(2, '0')}-01`,
      mes: MONTHS[month]!,
      anio: '2025',
      categoria,
      descripcion: `${pick(things)} - ${occasion}`,
      tiendaId,
      marca: BRANDS[rank % BRANDS.length]!,
      persona,
      montoUSD: Math.round(usd * (0.5 + chance()) * 20) / 20,
      montoBs: 0,
      estado: 'pagado',
      ubicacion,
    })
  }
}
// One row to a line, so a change shows as single lines in a comparison. The address is relative to
// this module, not to the folder where the command runs.
writeFileSync(
  new URL('../src/public_site/expenses/rows.json', import.meta.url),
  `[\n${rows.map((row) => JSON.stringify(row)).join(',\n')}\n]\n`,
)
