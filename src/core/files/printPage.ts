import { isInApp } from '@/core/inApp'
import { showWayToFile } from '@/core/net/downloadFile'

/** The length of a ticket only has to be enough: print drivers cut the roll where the text ends. */
const PAPERS = {
  ticket: '@page { size: 80mm 297mm; margin: 4mm } html { font-size: 12px }',
  // Without a `size`, the page takes the printer's sheet, A4 or Letter.
  a4: '@page { margin: 12mm }',
}

/** Hides all but the marked element, and frees it from a dialog that scrolls. */
const ONLY_THE_MARKED = `
  html, body { position: static !important; height: auto !important; overflow: visible !important }
  body :has([data-printed]) { display: contents !important }
  body :not([data-printed], [data-printed] *, :has([data-printed])) { display: none !important }`

export interface PrintOptions {
  /** The name of the file when it is printed to a PDF. */
  title: string
  paper: keyof typeof PAPERS
  /** Prints only this element. */
  only?: HTMLElement | null
  /** A class that the body has while the print dialog is open. */
  bodyClass?: string
  /** The path of its own page, which users of applications that can't print open in a browser. */
  page?: string
}

/** Opens the browser's print dialog. `print:hidden` leaves out parts of what is printed. */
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
 * Lays the page out for paper, until the user is back on it. On phones `print()` returns before the
 * page is laid out, and each change of paper lays it out again. No screen shows this layout.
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
