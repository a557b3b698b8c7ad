import { type ReactNode, useRef, useState } from 'react'
import { MountOnOpen } from './MountOnOpen'

/** A dialog's name, with its payload unless that is `void`. */
type Opening<Payloads> = {
  [Name in keyof Payloads]: void extends Payloads[Name]
    ? [name: Name]
    : [name: Name, payload: Payloads[Name]]
}[keyof Payloads]

export interface DialogPile<Payloads> {
  /** Opens a dialog; those below are hidden until it closes. */
  open: (...opening: Opening<Payloads>) => void
  /** Opens a dialog, and leaves the one below in sight: for a question about that one. */
  openOver: (...opening: Opening<Payloads>) => void
  /** Replaces one dialog by another, for a way back or onwards. Dialogs below stay as they are. */
  replace: (name: keyof Payloads, ...opening: Opening<Payloads>) => void
  /** Closes a dialog; with `round`, only if it hasn't been opened again since. */
  close: (name: keyof Payloads, round?: number) => void
  isOpen: (name: keyof Payloads) => boolean
  isEmpty: boolean
  /** How each dialog was last opened. This outlasts the closing, which is animated. */
  last: { [Name in keyof Payloads]?: { payload: Payloads[Name]; round: number } }
}

/**
 * A screen's dialogs, in place of a flag for each: `useDialogPile<{ edit: Product; help: void
 * }>()`, `dialogs.open('edit', product)`, and a `PiledDialog` for each name. `first` is open from
 * the start.
 */
export function useDialogPile<Payloads>(first?: keyof Payloads): DialogPile<Payloads> {
  type Name = keyof Payloads
  const rounds = useRef(0)
  const [pile, setPile] = useState<{ name: Name; hidesBelow: boolean; round?: number }[]>(
    first === undefined ? [] : [{ name: first, hidesBelow: true }],
  )
  const [last, setLast] = useState<DialogPile<Payloads>['last']>({})

  // Without a change it stays the same array, so that nothing is drawn again.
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
 * One dialog of a pile, mounted on its first opening. Each opening with a payload mounts it anew,
 * so that text typed for one row never shows for the next.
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
  // A late answer to a save closes its own dialog, and not that of the next row.
  const control = { isOpen: pile.isOpen(name), onClose: () => pile.close(name, last?.round) }
  return (
    <MountOnOpen key={last?.round} {...control}>
      <Deferred render={() => children(control, last?.payload as Payloads[Name])} />
    </MountOnOpen>
  )
}

/** Runs `render` only once mounted: inside the boundary, and when the payload is there. */
const Deferred = ({ render }: { render: () => ReactNode }) => render()
