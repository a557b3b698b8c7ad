/*
 * Shows the frequent questions as folding panels and gives search engines the same list as
 * structured data. Both are built from FAQ_ENTRIES, so an entry added there reaches the page and
 * the markup together. The invitation at the end mentions Telegram only when the support address
 * gets through safeHref.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { SUPPORT_BOT_URL } from '@/core/settings'
import { buttonClass } from '@/ui/Button'
import { FAQ_ENTRIES, type FaqEntry } from './pages/faqEntries'
import { Invitation, PublicPage } from './pages/PublicPage'

/**
 * Compared with a zero-based index: entries 0, 1 and 2 start open, and entry 3 is the first closed
 * one.
 */
const OPEN_AT_FIRST = 3

/**
 * Built once when the module loads, because the entries don't depend on anything a render could
 * change.
 */
const FOR_SEARCH_ENGINES = JSON.stringify({
  '@context': 'https://schema.org',
  '@type': 'FAQPage',
  mainEntity: FAQ_ENTRIES.map(({ question, answer }) => ({
    '@type': 'Question',
    name: question,
    acceptedAnswer: { '@type': 'Answer', text: answer },
  })),
})

/** The link below an answer, chosen by a word in its question. */
const WAYS_ON = [
  { word: 'bingo', path: paths.bingoOnline, text: 'Juega bingo online ahora en TarvoQOR →' },
  { word: 'referidos', path: paths.promoterInfo, text: 'Quiero ser promotor: el rol Ruvo →' },
]

function Question({ question, answer, startsOpen }: FaqEntry & { startsOpen: boolean }) {
  // The question is lowercased but the words are not, so each word in WAYS_ON must be written in
  // lower case. The first match wins: a question holding both "bingo" and "referidos" gets the
  // bingo link. Without a match there is no link.
  const wayOn = WAYS_ON.find(({ word }) => question.toLowerCase().includes(word))
  // The browser itself folds and unfolds a details element, so no React state is needed.
  // startsOpen stays the same for an entry, so a later render leaves the reader's choice alone.
  return (
    <details open={startsOpen} className="group">
      <summary className="flex min-h-14 list-none items-center justify-between gap-4 px-5 py-3 font-bold -outline-offset-2 hover:text-accent">
        {question}
        <span
          aria-hidden
          className="text-note text-faint transition-transform group-open:rotate-180"
        >
          ▼
        </span>
      </summary>
      <div className="grid max-w-3xl justify-items-start gap-2 px-5 pb-5">
        <p className="text-soft wrap-anywhere">{answer}</p>
        {wayOn && (
          <Link to={wayOn.path} className="py-2 font-semibold text-accent hover:underline">
            {wayOn.text}
          </Link>
        )}
      </div>
    </details>
  )
}

export function FaqPage() {
  const bot = safeHref(SUPPORT_BOT_URL)
  return (
    <PublicPage
      title="Preguntas Frecuentes — TarvoQOR Venezuela"
      intro="Todo lo que necesitas saber de la plataforma: tiendas, juegos, economía dual, delivery y Bexo, tu asistente con IA."
      place="helpDesk"
    >
      <script type="application/ld+json">{FOR_SEARCH_ENGINES}</script>
      <div className="divide-y divide-line rounded-card border border-line bg-panel">
        {FAQ_ENTRIES.map((entry, index) => (
          <Question key={entry.question} {...entry} startsOpen={index < OPEN_AT_FIRST} />
        ))}
      </div>
      <Invitation
        title="¿No encontraste tu pregunta?"
        text={`Pregúntale a Bexo, tu asistente con IA${bot ? ', o únete a la comunidad en Telegram' : ''}.`}
      >
        {bot && (
          <a href={bot} target="_blank" rel="noopener noreferrer" className={buttonClass()}>
            Abrir Telegram Bot
          </a>
        )}
        <a href="/landing" className={buttonClass({ look: 'quiet' })}>
          Conocer TarvoQOR
        </a>
      </Invitation>
    </PublicPage>
  )
}
