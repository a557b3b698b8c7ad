import { useState } from 'react'
import { toast } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'

/** The old way to copy, which still works in web views and on pages without a certificate. */
function copyFromHiddenField(text: string): boolean {
  const focused = document.activeElement as HTMLElement | null
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.className = 'sr-only'
  // The field lies in the open dialog, which takes the focus back from any field outside.
  const place = focused?.closest('[role=dialog]') ?? document.body
  place.append(field)
  try {
    field.focus({ preventScroll: true })
    field.select()
    return document.execCommand('copy')
  } finally {
    focused?.focus({ preventScroll: true })
    field.remove()
  }
}

/**
 * Safari copies only during the press itself, so it gets a promise of a text that isn't there yet.
 */
async function write(text: string | Promise<string>): Promise<void> {
  if (typeof text === 'string') return navigator.clipboard.writeText(text)
  const content = text.then((known) => new Blob([known], { type: 'text/plain' }))
  try {
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': content })])
  } catch {
    // Not every browser accepts a promise.
    await navigator.clipboard.writeText(await text)
  }
}

/** Copies a text; false when the browser refuses, or the text never comes. */
export async function copyText(text: string | Promise<string>): Promise<boolean> {
  return write(text)
    .then(
      () => true,
      async () => copyFromHiddenField(await text),
    )
    .catch(() => false)
}

/** Copies a link and says so. Where the browser refuses, it shows the link to be copied by hand. */
export async function copyLink(
  link: string | Promise<string>,
  { copied = 'Link copiado', refused = 'No se pudo copiar', byHand = 'Copia el link:' } = {},
): Promise<void> {
  if (await copyText(link)) return void toast.success(copied)
  const known = await Promise.resolve(link).catch(() => undefined)
  if (navigator.clipboard || !known) toast.error(refused)
  if (known) window.prompt(byHand, known)
}

/** The trimmed text of the clipboard; null when it is empty or can't be read. */
export async function readClipboard(): Promise<string | null> {
  try {
    return (await navigator.clipboard.readText()).trim() || null
  } catch {
    return null
  }
}

/** Copies texts; `copied` names the last one for two seconds, for a mark such as "Copiado". */
export function useCopy() {
  const [copied, setCopied] = useState<string | null>(null)
  useTimeout(copied === null ? null : 2000, () => setCopied(null), copied)
  const copy = async (text: string): Promise<boolean> => {
    const done = await copyText(text)
    if (done) setCopied(text)
    return done
  }
  return { copied, copy }
}
