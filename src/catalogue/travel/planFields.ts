/*
 * Describes the form of a travel plan as data: titled sections, each with rows of field name,
 * kind, label and, for some, an example. The `as const satisfies` after the list checks each row
 * against `Field` and still keeps the literal names and kinds, from which `PlanField` is derived.
 * `PLAN_FIELDS` drops the titles and gives the same rows as one list in the same order, so a row
 * added to a section reaches both the type and the list without another edit.
 */
import type { TravelPlan } from '@/store/records'

/** How a field is typed and sent: "lines" is a list of texts, "list" and "object" are JSON. */
export type FieldKind = 'text' | 'prose' | 'link' | 'moment' | 'count' | 'lines' | 'list' | 'object'

/**
 * The name must be a key of `TravelPlan`, so a misspelt field doesn't compile. The example may be
 * left out, so a reader of a row must allow for three elements.
 */
type Field = readonly [name: keyof TravelPlan, kind: FieldKind, label: string, example?: string]

/** All fields of a plan that can be typed, in the form's order; draft and body are made from it. */
export const PLAN_SECTIONS = [
  {
    title: 'El viaje',
    fields: [
      ['promo_badge', 'text', 'Badge promocional', 'Semana Santa / Full Day / VIP'],
      ['destination', 'text', 'Destino'],
      ['origin', 'text', 'Origen'],
      ['departure_at', 'moment', 'Salida'],
      ['return_at', 'moment', 'Retorno'],
      ['duration_days', 'count', 'Duración (días)'],
      ['total_capacity', 'count', 'Capacidad total'],
      ['transport_type', 'text', 'Tipo de transporte'],
      ['meeting_point', 'text', 'Punto de encuentro'],
      ['min_participants', 'count', 'Mínimo participantes'],
      ['max_participants', 'count', 'Máximo participantes'],
      ['booking_deadline', 'moment', 'Fecha límite de reserva'],
    ],
  },
  {
    title: 'Imágenes y redes',
    fields: [
      ['hero_image_url', 'text', 'Imagen principal / portada', 'https://...'],
      ['gallery_urls', 'lines', 'Galería secundaria (una URL por línea)'],
      ['instagram_url', 'link', 'Instagram', 'https://...'],
      ['whatsapp_url', 'link', 'WhatsApp', 'https://...'],
      ['telegram_url', 'link', 'Telegram', 'https://...'],
      ['tiktok_url', 'link', 'TikTok', 'https://...'],
      ['facebook_url', 'link', 'Facebook', 'https://...'],
      [
        'external_links',
        'list',
        'Enlaces externos JSON',
        '[{"label": "Brochure", "url": "https://..."}]',
      ],
    ],
  },
  {
    title: 'La experiencia',
    fields: [
      ['includes', 'lines', 'Incluye (una línea por ítem)'],
      ['excludes', 'lines', 'No incluye (una línea por ítem)'],
      ['itinerary', 'lines', 'Itinerario (una línea por ítem)'],
      ['highlights', 'lines', 'Highlights (una línea por ítem)'],
      ['recommendations', 'lines', 'Recomendaciones (una línea por ítem)'],
      ['cancellation_policy', 'prose', 'Política de cancelación'],
    ],
  },
  {
    title: 'Más información',
    fields: [
      ['faq', 'list', 'FAQ JSON', '[{"question": "...", "answer": "..."}]'],
      ['accessibility_info', 'prose', 'Accesibilidad'],
      ['contact_info', 'object', 'Contacto JSON', '{"phone": "...", "email": "..."}'],
      [
        'testimonials',
        'list',
        'Testimonios JSON',
        '[{"text": "...", "author": "...", "location": "...", "photo_url": "https://..."}]',
      ],
      ['metadata', 'object', 'Metadata JSON', '{"hotel": "...", "tags": ["..."]}'],
    ],
  },
] as const satisfies readonly { title: string; fields: readonly Field[] }[]

/**
 * A union of the literal rows, narrower than `Field`: the row named 'faq' can only have the kind
 * 'list'.
 */
export type PlanField = (typeof PLAN_SECTIONS)[number]['fields'][number]

/**
 * The stated return type gives `flatMap` one element type, as the sections' tuples differ in
 * length and content.
 */
export const PLAN_FIELDS = PLAN_SECTIONS.flatMap(({ fields }): readonly PlanField[] => fields)
