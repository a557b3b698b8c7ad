/** Makes the id of a seeded person or store, the same at every start. */
export const seededId = (number: number) =>
  `00000000-0000-4000-8000-${String(number).padStart(12, '0')}`

export const STORES = {
  espiga: { id: seededId(101), slug: 'la-espiga', name: 'Panadería La Espiga' },
  brisa: { id: seededId(102), slug: 'brisa-spa', name: 'Brisa Spa y Viajes' },
  aurora: { id: seededId(103), slug: 'salon-aurora', name: 'Salón Aurora' },
  pluma: { id: seededId(104), slug: 'la-pluma', name: 'Papelería La Pluma' },
}

export const PASSWORD = 'tarvo123'

export const PEOPLE = {
  maria: { id: seededId(1), name: 'María Pérez', roles: ['user'], is: 'cliente' },
  luis: {
    id: seededId(2),
    name: 'Luis Gil',
    roles: ['user'],
    is: 'dueño de Panadería La Espiga',
  },
  sofia: { id: seededId(3), name: 'Sofía Luna', roles: ['user'], is: 'cajera de La Espiga' },
  carlos: {
    id: seededId(4),
    name: 'Carlos Rivas',
    roles: ['user', 'transportista'],
    is: 'conductor',
  },
  rosa: { id: seededId(5), name: 'Rosa Mata', roles: ['user', 'ruvo'], is: 'promotora' },
  valeria: { id: seededId(6), name: 'Valeria Soto', roles: ['user', 'vip'], is: 'cliente VIP' },
  miguel: { id: seededId(7), name: 'Miguel Díaz', roles: ['user', 'moderator'], is: 'moderador' },
  admin: { id: seededId(8), name: 'Ana Blanco', roles: ['user', 'admin'], is: 'administradora' },
  mavo: {
    id: seededId(9),
    name: 'Andrés Mavo',
    roles: ['user', 'mavo'],
    is: 'dueño de la plataforma',
  },
  daniela: {
    id: seededId(21),
    name: 'Daniela Rojas',
    roles: ['user'],
    is: 'dueña del Salón Aurora y de Brisa Spa',
  },
  patricia: { id: seededId(22), name: 'Patricia León', roles: ['user'], is: 'estilista' },
  teresa: {
    id: seededId(23),
    name: 'Teresa Bello',
    roles: ['user'],
    is: 'vende documentos en La Pluma',
  },
}
export type PersonName = keyof typeof PEOPLE

/** Only the administrator with this Telegram id may move the platform's own money. */
export const OWNER_TG_ID = '700900'

/** Valeria has sent no papers, Miguel's are being checked, and Sofía's were rejected. */
export const UNVERIFIED = new Set([PEOPLE.valeria.id, PEOPLE.miguel.id, PEOPLE.sofia.id])

/** A wallet's address: 36 characters, derived from its owner's id so that the seed can name it. */
export const walletOf = (ownerId: string) => ownerId.replace('-4000-', '-4a11-')

export const isAdmin = ({ roles }: { roles: string[] }) =>
  roles.includes('admin') || roles.includes('mavo')
