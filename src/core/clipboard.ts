import { useEffect, useState } from 'react'
import { toast } from '@/ui/toast'

/** Copies a text; false when the browser doesn't let us. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}

/** Copies a link and says so. Where the browser won't, the link is shown to be copied by hand. */
export async function copyLink(
  link: string,
  { copied = 'Link copiado', refused = 'No se pudo copiar', byHand = 'Copia el link:' } = {},
): Promise<void> {
  if (await copyText(link)) return void toast.success(copied)
  if (navigator.clipboard) toast.error(refused)
  window.prompt(byHand, link)
}

/** The trimmed text of the clipboard; none when it is empty or may not be read. */
export async function readClipboard(): Promise<string | null> {
  try {
    return (await navigator.clipboard.readText()).trim() || null
  } catch {
    return null
  }
}

/** Copying with a mark ("Copiado") that stands for two seconds. */
export function useCopy() {
  const [copied, setCopied] = useState<string | null>(null)
  useEffect(() => {
    if (copied === null) return
    const timer = setTimeout(() => setCopied(null), 2000)
    return () => clearTimeout(timer)
  }, [copied])
  const copy = async (text: string): Promise<boolean> => {
    const done = await copyText(text)
    if (done) setCopied(text)
    return done
  }
  return { copied, copy }
}
