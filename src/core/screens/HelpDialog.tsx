/*
 * Shows help texts in a wide dialog: an optional introduction, then a section for each heading.
 * The caller holds the open state, and the dialog and the button at its end close it through the
 * same `onClose`.
 */
import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { DialogControl } from './dialogPile'

/**
 * Headings also serve as React keys, so they must differ within one help.
 */
export interface Help {
  title: string
  note?: string
  /**
   * It is placed inside a paragraph, so it can't hold blocks such as lists or further paragraphs.
   */
  intro?: ReactNode
  /** A text becomes a paragraph, several become a list. */
  sections: readonly [heading: string, body: ReactNode | readonly ReactNode[]][]
}

/** Explains how a lobby, a room or a game works. */
export function HelpDialog({ help, ...control }: DialogControl & { help: Help }) {
  // What is left in `control` is the open state and `onClose`, which go on to the dialog
  // unchanged.
  const { title, note, intro, sections } = help
  return (
    <Dialog {...control} {...{ title, note }} closeLabel="Cerrar la ayuda" width="wide">
      <div className="grid gap-5 pb-2 text-soft">
        {intro && <p>{intro}</p>}
        {sections.map(([heading, body]) => (
          <section key={heading} className="grid gap-1.5">
            <h3 className="font-bold text-ink">{heading}</h3>
            {Array.isArray(body) ? (
              <ul className="grid list-disc gap-1 pl-5 [&_b]:text-ink">
                {body.map((line, place) => (
                  <li key={place}>{line}</li>
                ))}
              </ul>
            ) : (
              <p>{body}</p>
            )}
          </section>
        ))}
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          Cerrar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
