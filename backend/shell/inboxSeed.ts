import { PEOPLE, type PersonName } from '../server/people.ts'
import type { NewMessage } from './inbox.ts'

/** The messages at the start: for whom, how many hours old, and what they say. */
export const SEEDED_MESSAGES: [to: PersonName, hoursAgo: number, message: NewMessage][] = [
  [
    'maria',
    0.2,
    {
      title: 'Luis te envió un regalo',
      content: 'Gracias por recomendar la panadería. ¡El próximo café va por mi cuenta!',
      category: 'system',
      message_type: 'regalo',
      metadata: { type: 'gift_pending', gift_id: 'gift-cafe', coins_amount: 50, fires_amount: 20 },
    },
  ],
  [
    'maria',
    0.5,
    {
      title: 'Buscamos conductor para tu viaje',
      content: 'De Altamira a Sabana Grande. Te avisamos apenas alguien lo tome.',
      category: 'transport',
      message_type: 'ride_request',
      metadata: { request_id: 'ride-maria', kind: 'ride' },
    },
  ],
  [
    'maria',
    3,
    {
      title: 'Tu comisión de la semana está lista',
      content: 'Tres personas que invitaste compraron en La Espiga.',
      category: 'system',
      message_type: 'comisión',
      metadata: { type: 'settlement_claim', amount: 12.5, claimed: false },
      shares: [
        {
          role_bucket: 'directo',
          source: 'store',
          operation_type: 'order',
          user_id: PEOPLE.maria.id,
          fires: 12.5,
          referred_id: PEOPLE.valeria.id,
          level: 1,
          base: 83.33,
          created_at: new Date(Date.now() - 26 * 3_600_000).toISOString(),
        },
      ],
    },
  ],
  [
    'maria',
    22,
    {
      title: 'Tu pedido va en camino',
      content: 'Carlos lleva tu pedido de La Espiga y llega en unos 15 minutos.',
      category: 'transport',
      message_type: 'delivery_accepted',
      metadata: { kind: 'delivery' },
    },
  ],
  [
    'maria',
    30,
    {
      title: 'Constancia de tu reserva',
      content: 'Brisa Spa y Viajes confirmó tu masaje del sábado a las 10:30.',
      category: 'commerce',
      message_type: 'documento',
      metadata: { type: 'document_ready', pdf_url: '/uploads/constancia-000214.pdf' },
    },
  ],
  [
    'maria',
    76,
    {
      title: 'Ya hay ganador en la rifa del televisor',
      content: 'El sorteo se hizo en vivo. Mira el tablero y los números vendidos.',
      category: 'games',
      message_type: 'resultado_de_rifa',
      metadata: { raffleCode: '318640', winningNumber: 27, prizeAmount: 600, currency: 'fires' },
    },
  ],
  [
    'maria',
    24 * 40,
    {
      title: 'Premio de bienvenida',
      content: 'Ya está en tu billetera. Úsalo en tiendas, juegos y rifas.',
      category: 'system',
      message_type: 'bienvenida',
      is_read: true,
      metadata: {
        type: 'welcome_event_notification',
        event_id: 'welcome-2025',
        coins_amount: 100,
        fires_amount: 5,
      },
    },
  ],
  // The only unread welcome gift: its card covers every page until it is answered.
  [
    'miguel',
    1,
    {
      title: '¡Bienvenido a TarvoQOR!',
      content: 'Un regalo para que estrenes las mesas, las rifas y las tiendas.',
      category: 'system',
      message_type: 'bienvenida',
      metadata: {
        type: 'welcome_event',
        event_id: 'welcome-2026',
        coins_amount: 500,
        fires_amount: 25,
      },
    },
  ],
  [
    'carlos',
    0.5,
    {
      title: 'Nuevo viaje cerca de ti',
      content: 'Valeria va de Plaza Altamira al Centro Comercial El Recreo.',
      category: 'transport',
      message_type: 'ride_request',
      metadata: { request_id: 'ride-valeria', kind: 'ride' },
    },
  ],
]
