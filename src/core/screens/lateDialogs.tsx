import { type ComponentProps, useEffect } from 'react'
import { LatePopup } from './LatePopup'
import { lazyPart } from './lazyPart'
import { MountOnOpen } from './MountOnOpen'

/**
 * The overlays of a screen that is drawn before anybody opens one: each weighs more than a small
 * page, and comes with its first opening.
 */

/** Inside a `PiledDialog` or `MountOnOpen`. */
export const LateDialog = lazyPart(() => import('@/ui/overlays/Dialog').then((m) => m.Dialog))
export const LateHelpDialog = lazyPart(() => import('./HelpDialog').then((m) => m.HelpDialog))

const ConfirmDialog = lazyPart(() =>
  import('@/ui/overlays/ConfirmDialog').then((m) => m.ConfirmDialog),
)
export const LateConfirmDialog = (props: ComponentProps<typeof ConfirmDialog>) => (
  <MountOnOpen isOpen={props.isOpen} onClose={props.onClose}>
    <ConfirmDialog {...props} />
  </MountOnOpen>
)

const Menu = lazyPart(() => import('@/ui/overlays/Menu').then((m) => m.Menu))
/** It stands in rows, so whoever sees it has them: its code needn't wait for the press. */
export function LateMenu(props: ComponentProps<typeof Menu>) {
  useEffect(() => Menu.preload(), [])
  return (
    <LatePopup trigger={props.trigger} part={Menu}>
      {(trigger) => <Menu {...props} startsOpen trigger={trigger} />}
    </LatePopup>
  )
}

const Popover = lazyPart(() => import('@/ui/overlays/Popover').then((m) => m.Popover))
export const LatePopover = (props: ComponentProps<typeof Popover>) => (
  <LatePopup trigger={props.trigger} part={Popover} kind="dialog">
    {(trigger) => <Popover {...props} startsOpen trigger={trigger} />}
  </LatePopup>
)
