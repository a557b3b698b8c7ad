import { seededId } from '../server/people.ts'

const NAMES = {
  jmoreno: 'Jorge Moreno',
  bsalcedo: 'Beatriz Salcedo',
  pduque: 'Pedro Duque',
  cmedina: 'César Medina',
  lucerito: 'Luz Toro',
  yusbel: 'Yusbel Marcano',
  kevin23: 'Kevin Urdaneta',
  deisy_r: 'Deisy Romero',
  elgocho: 'Alirio Contreras',
  'wilmer.p': 'Wilmer Parra',
  nairobi: 'Nairobi Brito',
  gaby_v: 'Gabriela Vargas',
  tonyccs: 'Antonio Ledezma',
  'rafa.lara': 'Rafael Lara',
  yuli_mcbo: 'Yulimar Ferrer',
  'carmen.t': 'Carmen Torrealba',
  chuo: 'Jesús Alcalá',
  yorman: 'Yorman Guerra',
  betania: 'Betania Salas',
  elpana: 'Douglas Peña',
  greicy: 'Greicy Linares',
  'mirna.s': 'Mirna Sánchez',
  oswaldo: 'Oswaldo Prieto',
  zuleima: 'Zuleima Graterol',
}

const HOUR = 3_600_000
/** The last person joined before the first seeded commission. */
const LAST_JOINED_HOURS = 1400

/** The accounts that a promoter has brought, directly or through others, newest first. */
export const invitedPeople = () =>
  Object.entries(NAMES).map(([username, name], index) => ({
    id: seededId(301 + index),
    username,
    name,
    created_at: new Date(Date.now() - (LAST_JOINED_HOURS + index * 97) * HOUR).toISOString(),
  }))
