import { lazyPart } from './lazyPart'

/** The dialogs of a screen that is drawn before anybody opens one; inside a `PiledDialog`. */
export const LateDialog = lazyPart(() => import('@/ui/overlays/Dialog').then((m) => m.Dialog))
export const LateConfirmDialog = lazyPart(() =>
  import('@/ui/overlays/ConfirmDialog').then((m) => m.ConfirmDialog),
)
export const LateHelpDialog = lazyPart(() => import('./HelpDialog').then((m) => m.HelpDialog))
