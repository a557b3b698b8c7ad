/*
 * Lays out three cards, one for each kind of impact, inside a landing section. Their content is a
 * constant list, and each entry passes through the shared pieces: StreetView crops the picture
 * named by its place, WithLead makes the start of each point bold, and RevealOnScroll brings the
 * card in. The section's id is the target for links to its hash.
 */
import { StreetView } from '../pages/StreetView'
import { LandingSection, PICTURE_CARD, WithLead } from './LandingSection'
import { RevealOnScroll } from './RevealOnScroll'

/**
 * Labels, and the points within a card, serve as React keys and must stay unique. Each point needs
 * a colon, since WithLead makes bold what comes before the first one. The const assertion keeps
 * place a literal, so the compiler checks it against the places StreetView knows.
 */
const IMPACTS = [
  {
    label: 'Impacto Económico',
    emoji: '💰',
    title: 'Democratización Financiera',
    place: 'bakery',
    colour: 'text-good',
    points: [
      'Tasa BCV Estable: tus operaciones siguen el valor oficial (100 Fuegos = 1 USD).',
      '0% de Comisión: paga en las tiendas afiliadas sin costo.',
      'Depósito/Retiro Flexible: Pago Móvil en Bs o USDT.',
    ],
  },
  {
    label: 'Impacto Social',
    emoji: '🔥',
    title: 'Red y Comunidad Activa',
    place: 'players',
    colour: 'text-fire',
    points: [
      'Multinivel de 5 niveles: ganas, una y otra vez, con la gente que traes.',
      'Dividendos de Ruvo: parte de un fondo del 15% del pozo global.',
      'Juegos Comunitarios: bingo y rifas en vivo para jugadores y comercios.',
    ],
  },
  {
    label: 'Impacto Tecnológico',
    emoji: '🤖',
    title: 'Herramientas de Vanguardia',
    place: 'ride',
    colour: 'text-accent',
    points: [
      'IA Bexo Integrada: 21 herramientas que trabajan contigo.',
      'Seguimiento GPS: viajes y envíos, en vivo en el mapa.',
      'OCR Inteligente: facturas y comprobantes con un toque.',
    ],
  },
] as const

/**
 * The delays are 0.1, 0.2 and 0.3 seconds, so cards that come into view together rise one after
 * another from the left.
 */
export function TripleImpact() {
  return (
    <LandingSection
      id="triple-impacto"
      title="Plataforma Digital de Triple Impacto"
      subtitle="Finanzas, comunidad y tecnología en un mismo lugar."
    >
      <div className="grid gap-4 md:grid-cols-3 lg:gap-6">
        {IMPACTS.map(({ label, emoji, title, place, colour, points }, index) => (
          <RevealOnScroll key={label} delay={(index + 1) / 10}>
            <article className={PICTURE_CARD}>
              <StreetView place={place} className="aspect-2/1" />
              <div className="relative p-5">
                <span
                  aria-hidden
                  className="absolute -top-7 right-5 grid size-14 place-items-center rounded-full border border-line bg-panel text-title"
                >
                  {emoji}
                </span>
                <p className={`text-note font-semibold ${colour}`}>{label}</p>
                <h3 className="mt-1 text-[1.25rem] leading-tight font-bold">{title}</h3>
                <ul className="mt-3 grid gap-2">
                  {points.map((point) => (
                    <li key={point}>
                      <WithLead text={point} />
                    </li>
                  ))}
                </ul>
              </div>
            </article>
          </RevealOnScroll>
        ))}
      </div>
    </LandingSection>
  )
}
