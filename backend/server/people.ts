/** The people and stores that every part of the seed refers to. */
const id = (number: number) => `00000000-0000-4000-8000-${String(number).padStart(12, '0')}`

export const STORES = {
  espiga: { id: id(101), slug: 'la-espiga', name: 'Panadería La Espiga' },
  brisa: { id: id(102), slug: 'brisa-spa', name: 'Brisa Spa y Viajes' },
  aurora: { id: id(103), slug: 'salon-aurora', name: 'Salón Aurora' },
  pluma: { id: id(104), slug: 'la-pluma', name: 'Papelería La Pluma' },
}

export const PASSWORD = 'tarvo123'

export const PEOPLE = {
  maria: { id: id(1), name: 'María Pérez', roles: ['user'], is: 'cliente' },
  luis: {
    id: id(2),
    name: 'Luis Gil',
    roles: ['user', 'store_owner'],
    is: 'dueño de Panadería La Espiga',
  },
  sofia: { id: id(3), name: 'Sofía Luna', roles: ['user'], is: 'cajera de La Espiga' },
  carlos: { id: id(4), name: 'Carlos Rivas', roles: ['user', 'transportista'], is: 'conductor' },
  rosa: { id: id(5), name: 'Rosa Mata', roles: ['user', 'ruvo'], is: 'promotora' },
  valeria: { id: id(6), name: 'Valeria Soto', roles: ['user', 'vip'], is: 'cliente VIP' },
  miguel: { id: id(7), name: 'Miguel Díaz', roles: ['user', 'moderator'], is: 'moderador' },
  admin: { id: id(8), name: 'Ana Blanco', roles: ['user', 'admin'], is: 'administradora' },
  mavo: { id: id(9), name: 'Andrés Mavo', roles: ['user', 'mavo'], is: 'dueño de la plataforma' },
  daniela: { id: id(21), name: 'Daniela Rojas', roles: ['user'], is: 'dueña del Salón Aurora' },
  patricia: { id: id(22), name: 'Patricia León', roles: ['user'], is: 'estilista' },
  teresa: { id: id(23), name: 'Teresa Bello', roles: ['user'], is: 'vende documentos en La Pluma' },
}
export type PersonName = keyof typeof PEOPLE

/** By this Telegram id alone the platform knows who may move its own money. */
export const OWNER_TG_ID = '700900'

/** Valeria never sent her papers, Miguel's are in review, Sofía's were rejected. */
export const UNVERIFIED = new Set([PEOPLE.valeria.id, PEOPLE.miguel.id, PEOPLE.sofia.id])

/** A wallet address: 36 characters, derived from its owner so that the seed can name it. */
export const walletOf = (ownerId: string) => ownerId.replace('-4000-', '-4a11-')

export const isAdmin = ({ roles }: { roles: string[] }) =>
  roles.includes('admin') || roles.includes('mavo')
