import { type ReactNode, useRef, useState } from 'react'
import { MountOnOpen } from './MountOnOpen'

/** A dialog's name, and what it is about unless its payload is `void`. */
type Opening<Payloads> = {
  [Name in keyof Payloads]: void extends Payloads[Name]
    ? [name: Name]
    : [name: Name, payload: Payloads[Name]]
}[keyof Payloads]

export interface DialogPile<Payloads> {
  /** Lays a dialog on the pile; those below hide until it is closed. */
  open: (...opening: Opening<Payloads>) => void
  /** The same, but the one below stays in sight, as under a question about it. */
  openOver: (...opening: Opening<Payloads>) => void
  /** Goes from one dialog to another, as a way back or onwards does. What lies below stays as it was. */
  replace: (name: keyof Payloads, ...opening: Opening<Payloads>) => void
  /** With its `round`, only while that opening is the last one. */
  close: (name: keyof Payloads, round?: number) => void
  isOpen: (name: keyof Payloads) => boolean
  isEmpty: boolean
  /** What a dialog was last opened with, and in which round. It outlasts the closing, which is animated. */
  last: { [Name in keyof Payloads]?: { payload: Payloads[Name]; round: number } }
}

/**
 * A screen's dialogs in place of a flag for each: `useDialogPile<{ edit: Product; help: void }>()`,
 * `dialogs.open('edit', product)`, and a `PiledDialog` for each name. `first` is drawn with the screen.
 */
export function useDialogPile<Payloads>(first?: keyof Payloads): DialogPile<Payloads> {
  type Name = keyof Payloads
  const rounds = useRef(0)
  const [pile, setPile] = useState<{ name: Name; hidesBelow: boolean; round?: number }[]>(
    first === undefined ? [] : [{ name: first, hidesBelow: true }],
  )
  const [last, setLast] = useState<DialogPile<Payloads>['last']>({})

  // The same pile where nothing closes, so that nothing is drawn again either.
  const close = (name: Name, round?: number) =>
    setPile((open) => {
      const left = open.filter((one) => one.name !== name || (round && one.round !== round))
      return left.length < open.length ? left : open
    })
  const lay = (hidesBelow: boolean, [name, payload]: Opening<Payloads>) => {
    close(name)
    const round = payload === undefined ? undefined : ++rounds.current
    setPile((open) => [...open, { name, hidesBelow, round }])
    if (round) setLast((held) => ({ ...held, [name]: { payload, round } }))
  }
  const inSight = pile.filter((_, place) => !pile.slice(place + 1).some((one) => one.hidesBelow))
  return {
    open: (...opening) => lay(true, opening),
    openOver: (...opening) => lay(false, opening),
    replace: (name, ...opening) => {
      const replaced = pile.find((one) => one.name === name)
      close(name)
      lay(replaced?.hidesBelow ?? true, opening)
    },
    close,
    isOpen: (name) => inSight.some((one) => one.name === name),
    isEmpty: pile.length === 0,
    last,
  }
}

export interface DialogControl {
  isOpen: boolean
  onClose: () => void
}

/**
 * One dialog of a pile, mounted on its first opening. Each opening with a payload starts it anew,
 * so that nothing typed about one row shows for the next.
 */
export function PiledDialog<Payloads, Name extends keyof Payloads>({
  of: pile,
  name,
  children,
}: {
  of: DialogPile<Payloads>
  name: Name
  children: (control: DialogControl, payload: Payloads[Name]) => ReactNode
}) {
  const last = pile.last[name]
  // A save whose answer comes late must not close the dialog of the next row, with what was typed there.
  const control = { isOpen: pile.isOpen(name), onClose: () => pile.close(name, last?.round) }
  return (
    <MountOnOpen key={last?.round} {...control}>
      <Deferred render={() => children(control, last?.payload as Payloads[Name])} />
    </MountOnOpen>
  )
}

/** Runs `render` only once it is mounted: with its payload, and inside the boundary. */
const Deferred = ({ render }: { render: () => ReactNode }) => render()
