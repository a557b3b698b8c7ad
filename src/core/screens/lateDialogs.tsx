import { type ComponentProps, useEffect } from 'react'
import { LatePopup } from './LatePopup'
import { lazyPart } from './lazyPart'
import { MountOnOpen } from './MountOnOpen'

/** Dialogs and menus that load with their first opening: each weighs more than a small page. */

/** Belongs inside a `PiledDialog` or `MountOnOpen`. */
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
/** Its code loads right after the screen: a menu in sight of the user will probably be opened. */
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
