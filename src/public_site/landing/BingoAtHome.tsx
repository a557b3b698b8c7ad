/*
 * Builds the landing section that offers bingo in two ways: cards to print, with a tilted sample
 * above the generator, and a link to the login for playing online. The two panels are stacked on
 * narrow screens and stand side by side from the md width.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { BingoPrintGenerator } from '../bingoCards/BingoPrintGenerator'
import { StreetView } from '../pages/StreetView'
import { LandingSection, PICTURE_CARD } from './LandingSection'
import { RevealOnScroll } from './RevealOnScroll'

/**
 * The 25 entries run row by row under B, I, N, G and O, with the star in the centre. Each entry is
 * also its cell's React key, so no value may appear twice.
 */
const SAMPLE = '4 19 33 52 61 11 27 40 47 69 7 22 ★ 58 66 15 30 38 50 73 2 16 44 55 64'.split(' ')

/**
 * index % 6 is 0 at 0, 6, 12, 18 and 24, which is the diagonal of a grid five cells wide, so 4,
 * 27, ★, 50 and 64 get the other colour. The card is only decoration, and aria-hidden keeps screen
 * readers from reading out its numbers.
 */
function SampleCard() {
  return (
    <div
      aria-hidden
      className="grid h-56 place-items-center bg-radial from-coin/15 to-70% text-veil lg:h-64"
    >
      <div className="grid -rotate-4 grid-cols-5 gap-1 rounded-field bg-coin p-2 pt-0.5 text-center text-note leading-7 font-extrabold shadow-xl lg:scale-115">
        {['B', 'I', 'N', 'G', 'O'].map((letter) => (
          <span key={letter}>{letter}</span>
        ))}
        {SAMPLE.map((number, index) => (
          <span key={number} className={cx('w-7 rounded-md', index % 6 ? 'bg-white' : 'bg-good')}>
            {number}
          </span>
        ))}
      </div>
    </div>
  )
}

export function BingoAtHome() {
  return (
    <LandingSection
      id="bingo-pdf"
      title="Lleva el Bingo a tu Casa o Comunidad"
      subtitle="En papel para la familia, o en vivo con todo el país."
    >
      <div className="grid gap-4 md:grid-cols-2 lg:gap-6">
        <RevealOnScroll delay={0.1}>
          <article className={PICTURE_CARD}>
            <SampleCard />
            <BingoPrintGenerator />
          </article>
        </RevealOnScroll>
        <RevealOnScroll delay={0.2}>
          <article className={`flex flex-col ${PICTURE_CARD}`}>
            <StreetView place="bingo" className="min-h-56 flex-1" />
            <div className="grid gap-3 p-5">
              <h3 className="text-section">🎯 Lobby de Bingo Online</h3>
              <p className="text-soft">Juega en vivo, con canto automático y chat en cada sala.</p>
              <Link to={paths.login()} className={buttonClass({ look: 'quiet' })}>
                Jugar Bingo Online
              </Link>
            </div>
          </article>
        </RevealOnScroll>
      </div>
    </LandingSection>
  )
}
