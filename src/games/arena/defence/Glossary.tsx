/*
 * Lays out the game's manual as titled sections of terms and explanations, inside a card that
 * scrolls by itself.
 */
import { Card } from '@/ui/Card'
import { BUILDINGS, EXPLORATION, RESOURCES } from '../planetGuide'

/**
 * Each entry is a pair of name and text. Three sections take theirs from the planet guide, and the
 * biomes are written out here. Titles serve as React keys and must differ from each other, as must
 * the names within one section.
 */
const SECTIONS = [
  { title: '🏗️ Edificios de tu planeta', entries: BUILDINGS },
  { title: '🧭 Reglas de exploración', entries: EXPLORATION },
  { title: '⚗️ Recursos y refinería', entries: RESOURCES },
  {
    title: '🌋 Biomas',
    entries: [
      ['Volcanic', '+20% DC/h. Riesgo: un almacén lleno detiene la producción antes.'],
      ['Crystal', '+25% almacenamiento. Riesgo: lo que guardas es botín para quien te ataque.'],
      ['Frozen', '+15% suerte de exploración. Riesgo: sin expediciones no te da nada.'],
    ],
  },
]

/**
 * The card is at most 60% of the window's height, so a longer manual scrolls inside it while the
 * heading stays in place. From medium width on, the sections stand in two columns.
 */
export function Glossary() {
  return (
    <>
      <header>
        <h1 className="text-title">Manual de Operaciones</h1>
        <p className="text-soft">Guía de supervivencia en el sector TarvoQOR</p>
      </header>
      <Card
        role="region"
        aria-label="Manual"
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keys must scroll it
        tabIndex={0}
        className="grid max-h-[60vh] gap-x-8 gap-y-6 overflow-y-auto md:grid-cols-2"
      >
        {SECTIONS.map(({ title, entries }) => (
          <section key={title} className="grid content-start gap-2">
            <h2 className="text-section">{title}</h2>
            <dl className="grid gap-2">
              {entries.map(([name, text]) => (
                <div key={name}>
                  <dt className="font-semibold">{name}</dt>
                  <dd className="text-note text-soft">{text}</dd>
                </div>
              ))}
            </dl>
          </section>
        ))}
      </Card>
    </>
  )
}
