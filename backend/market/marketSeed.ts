/*
 * Builds the places, the franchise and the store requests that the market starts with. Everything
 * comes from functions, so each call gives new objects that can be changed without affecting those
 * of another call. Dates count from the moment of the call, which keeps the fair and the event in
 * the future at the start.
 */
import type { StoreLead } from '@/admin/storeRecords'
import { dayOf } from '@/core/dates/dayRange'
import type { Franchise, Place } from '@/market/records'

/**
 * The name is put straight before the ending: "saman" gives /uploads/samanlogo.webp and
 * /uploads/samancover.webp.
 */
const pictures = (name: string) => ({
  logo_url: `/uploads/${name}logo.webp`,
  cover_url: `/uploads/${name}cover.webp`,
})

/** A time at this hour in Venezuela, this number of days from today. */
const inDays = (days: number, hour: number) =>
  `${dayOf(Date.now() + days * 86_400_000)}T${String(hour).padStart(2, '0')}:00`

/**
 * The fair runs from 08:00 in six days to 17:00 on the day after. These times are text without a
 * zone, like 2025-03-20T08:00, so readers must take them as Venezuelan time. The event has no end
 * date, so it does not drop off the list by itself. The market test expects exactly one fair here.
 */
export const seededPlaces = (): Place[] => [
  {
    id: 'place-saman',
    slug: 'el-saman',
    name: 'Galerías El Samán',
    place_type: 'mall',
    status: 'active',
    description:
      'Tres galerías alrededor de un samán de cien años, en el corazón de La Florida. Terraza con música los viernes y estacionamiento vigilado.',
    ...pictures('saman'),
    location: { city: 'Caracas', address: 'Av. Los Samanes, La Florida' },
    map_url: 'https://maps.google.com/?q=10.5036,-66.8747',
    contact_phone: '0212-555 0148',
    contact_email: 'hola@elsaman.example',
    website_url: 'https://elsaman.example',
    capacity: 3500,
  },
  {
    id: 'place-marina',
    slug: 'la-marina',
    name: 'Paseo La Marina',
    place_type: 'mall',
    status: 'active',
    description: 'Tiendas y comida frente al canal, abiertas hasta las nueve.',
    ...pictures('marina'),
    location: { city: 'Lechería', address: 'Av. Américo Vespucio' },
    contact_phone: '0281-555 0172',
  },
  {
    id: 'place-feria',
    slug: 'feria-del-productor',
    name: 'Feria del Productor',
    place_type: 'fair',
    status: 'active',
    description: 'Un fin de semana para comprarle a quien siembra, tuesta y talla.',
    ...pictures('feria'),
    location: { city: 'Caracas', address: 'Plaza Los Palos Grandes' },
    capacity: 800,
    event_start_date: inDays(6, 8),
    event_end_date: inDays(7, 17),
  },
  {
    id: 'place-noche',
    slug: 'noche-de-vitrinas',
    name: 'Noche de Vitrinas',
    place_type: 'event',
    status: 'active',
    description: 'La calle se cierra a los carros y las tiendas abren hasta la medianoche.',
    ...pictures('expo'),
    location: { city: 'El Hatillo', address: 'Casco histórico' },
    website_url: 'https://nochedevitrinas.example',
    event_start_date: inDays(20, 18),
  },
]

/**
 * Branches are not named here: a store joins by carrying this id in its franchise_id, so the two
 * must change together.
 */
export const seededFranchises = (): Franchise[] => [
  {
    id: 'franchise-petra',
    slug: 'dona-petra',
    name: 'Arepera Doña Petra',
    status: 'active',
    description: 'La receta de la abuela Petra, con maíz pilado cada mañana.',
    logo_url: '/uploads/petralogo.webp',
    cover_url: '/uploads/petrafront.webp',
    contact_phone: '0212-555 0190',
    website_url: 'https://donapetra.example',
  },
]

/**
 * Kept newest first, five hours before three days, because new requests are put at the front. A
 * null user name means that the sender was not signed in, and heard_from_other is filled where
 * heard_from is "otro".
 */
export const seededLeads = (): StoreLead[] => [
  {
    id: 'lead-quesera',
    email: 'quesera.losandes@example.com',
    user_username: 'valeria',
    heard_from: 'otro',
    heard_from_other: 'En la Feria del Productor',
    store_concept: 'Quesos de Mérida por encargo, con entrega los sábados',
    interested_services: 'Delivery y punto de venta',
    created_at: new Date(Date.now() - 5 * 3_600_000).toISOString(),
  },
  {
    id: 'lead-taller',
    email: 'taller@example.com',
    user_username: null,
    heard_from: 'instagram',
    heard_from_other: '',
    store_concept: 'Reparación de bicicletas a domicilio',
    interested_services: '',
    created_at: new Date(Date.now() - 3 * 86_400_000).toISOString(),
  },
]
