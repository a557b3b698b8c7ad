import { isInApp } from '@/core/inApp'
import { showWayToFile } from '@/core/net/downloadFile'

/** Print drivers cut a roll where its text ends; the length only has to be enough. */
const PAPERS = {
  ticket: '@page { size: 80mm 297mm; margin: 4mm } html { font-size: 12px }',
  // Without a size of its own it fits the printer's sheet, A4 or Letter.
  a4: '@page { margin: 12mm }',
}

/** Frees the marked element of what is around it, such as a dialog that scrolls. */
const ONLY_THE_MARKED = `
  html, body { position: static !important; height: auto !important; overflow: visible !important }
  body :has([data-printed]) { display: contents !important }
  body :not([data-printed], [data-printed] *, :has([data-printed])) { display: none !important }`

export interface PrintOptions {
  /** Becomes the name of the file, for whoever prints to a PDF. */
  title: string
  paper: keyof typeof PAPERS
  /** Prints this and nothing else of the page. */
  only?: HTMLElement | null
  /** The body wears it while the print dialog is open. */
  bodyClass?: string
  /** The path where it has a page of its own, for whoever must print in a browser. */
  page?: string
}

/** Opens the browser's print dialog. Inside the printed part, `print:hidden` leaves things out. */
export function printPage({ title, paper, only, bodyClass, page }: PrintOptions): void {
  if (isInApp()) return void showWayToFile(undefined, page)
  const { title: pageTitle, body } = document
  layOutForPaper(paper, only)
  document.title = title
  if (bodyClass) body.classList.add(bodyClass)
  try {
    window.print()
  } finally {
    if (bodyClass) body.classList.remove(bodyClass)
    document.title = pageTitle
  }
}

let undoLayout: (() => void) | undefined

/**
 * On phones `print()` returns before the page is laid out, and again for each change of paper. So
 * the layout, which no screen shows, stays until the user is back on the page.
 */
function layOutForPaper(paper: PrintOptions['paper'], only: PrintOptions['only']): void {
  undoLayout?.()
  const style = document.createElement('style')
  style.media = 'print'
  style.textContent = PAPERS[paper] + (only ? ONLY_THE_MARKED : '')
  document.head.append(style)
  only?.setAttribute('data-printed', '')

  const listening = new AbortController()
  undoLayout = () => {
    listening.abort()
    style.remove()
    only?.removeAttribute('data-printed')
  }
  for (const event of ['pointerdown', 'keydown', 'popstate']) {
    window.addEventListener(event, undoLayout, { capture: true, signal: listening.signal })
  }
}
