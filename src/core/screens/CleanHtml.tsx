/*
 * Filters HTML through a list of allowed tags and attributes, and shows the result in a box that
 * brings its own styles.
 */
import DOMPurify from 'dompurify'
import { cx } from '@/ui/cx'

/**
 * Classes, ids and inline styles are dropped too, so the look comes from `LOOK` alone. DOMPurify
 * admits data and ARIA attributes apart from the list, hence the two switches.
 */
const KEPT = {
  ALLOWED_TAGS: 'h1 h2 h3 h4 h5 h6 p br ul ol li strong em a code pre blockquote img'.split(' '),
  ALLOWED_ATTR: ['href', 'src', 'alt'],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
}

/**
 * The box disappears if filtering leaves nothing in it.
 */
const LOOK = cx(
  'space-y-3 text-soft wrap-anywhere empty:hidden',
  '[&_:is(h1,h2,h3,h4,h5,h6,strong)]:font-bold [&_:is(h1,h2,h3,h4,h5,h6,strong)]:text-ink',
  '[&_:is(h1,h2)]:text-section [&_a]:text-accent [&_a]:underline [&_img]:rounded-field',
  '[&_:is(ul,ol)]:space-y-1 [&_:is(ul,ol)]:pl-5 [&_ol]:list-decimal [&_ul]:list-disc',
  '[&_blockquote]:border-l-2 [&_blockquote]:border-accent [&_blockquote]:pl-4',
  '[&_:is(code,pre)]:rounded-md [&_:is(code,pre)]:bg-raised [&_code]:px-1',
  '[&_pre]:p-3 [&_pre]:whitespace-pre-wrap',
)

/**
 * Untrusted HTML as formatted text: headings, lists, links and pictures stay, scripts are removed.
 */
export function CleanHtml({ html }: { html: string | null | undefined }) {
  const __html = DOMPurify.sanitize(html ?? '', KEPT)
  return <div className={LOOK} dangerouslySetInnerHTML={{ __html }} />
}
