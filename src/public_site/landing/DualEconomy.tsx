/*
 * Sets two currencies beside each other, one for play and one with real value. Each is a plain
 * object of texts and classes, and CurrencyCard draws both, so a change to its layout reaches the
 * two alike. The rate and commissions are fixed texts here, not values read from elsewhere.
 */
import { Checked, LandingSection } from './LandingSection'
import { RevealOnScroll } from './RevealOnScroll'

/**
 * colour and glow hold whole class names because Tailwind finds classes by scanning the source; a
 * name put together at run time would get no style.
 */
const COINS = {
  title: '💰 COINS TARVOQOR',
  tag: 'Moneda de Juego (Suave)',
  colour: 'text-coin',
  glow: 'from-coin/12',
  lines: [
    'Se ganan gratis, jugando.',
    'Cartones de bingo y torneos locales sin pagar.',
    'Sin valor financiero fuera de la app.',
    'Regálalas a tus amigos con 0% de comisión.',
  ],
  note: 'Para divertirse, competir y subir de nivel sin riesgo.',
}

/**
 * Needs the same fields as COINS, whose type CurrencyCard uses for its props; without one of them,
 * the spread into the card fails to compile.
 */
const FIRES = {
  title: '🔥 FUEGOS TARVOQOR',
  tag: 'Moneda Premium (Valor Real)',
  colour: 'text-fire',
  glow: 'from-fire/12',
  lines: [
    'Tasa BCV fija (100 Fuegos = 1 USD).',
    'Depósito y retiro inmediatos en Bs o USDT.',
    'Compras en las tiendas con 0% de comisión.',
    'Autorización OTP e historial auditable.',
  ],
  note: 'Para negocios, transporte de verdad y grandes torneos.',
}

/**
 * Each line is also its React key, so the lines within one card must differ.
 */
function CurrencyCard({ title, tag, colour, glow, lines, note }: typeof COINS) {
  return (
    <article
      className={`h-full rounded-card border border-line bg-panel bg-radial-[at_15%_0%] to-70% p-5 lg:p-8 ${glow}`}
    >
      <h3 className={`text-[1.25rem] font-extrabold lg:text-title ${colour}`}>{title}</h3>
      <p className="font-semibold">{tag}</p>
      <ul className="my-5 grid gap-2.5">
        {lines.map((line) => (
          <Checked key={line} colour={colour}>
            {line}
          </Checked>
        ))}
      </ul>
      <p className="text-note text-soft">{note}</p>
    </article>
  )
}

export function DualEconomy() {
  return (
    <LandingSection
      title="La Economía Dual Integrada"
      subtitle="Una moneda para jugar sin riesgo, otra con valor real."
    >
      <div className="grid gap-3 md:grid-cols-[1fr_auto_1fr] md:gap-5">
        <RevealOnScroll delay={0.1}>
          <CurrencyCard {...COINS} />
        </RevealOnScroll>
        <span aria-hidden className="place-self-center text-figure">
          +
        </span>
        <RevealOnScroll delay={0.2}>
          <CurrencyCard {...FIRES} />
        </RevealOnScroll>
      </div>
    </LandingSection>
  )
}
