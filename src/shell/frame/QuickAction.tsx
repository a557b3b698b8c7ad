/*
 * Runs the action that the user has chosen for the green button, and lets them choose another in a
 * menu. A press and a choice in the menu both end in `runGreenButtonAction`, which either changes
 * the page or opens a dialog. The choice is stored per user id, and `access` goes into each
 * reading of it.
 */
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import {
  GREEN_BUTTON_ACTIONS,
  type GreenButtonAction,
  readGreenButtonAction,
  saveGreenButtonAction,
  useGreenButtonAction,
} from '../greenButtonActions'
import { GreenButton } from './GreenButton'
import type { FrameDialogs } from './useFrameDialogs'
import type { FrameUser } from './useFrameUser'

const GreenMenu = lazyPart(() => import('./GreenMenu').then((m) => m.GreenMenu))

/** The green button with its action, and the menu that changes it. */
export function QuickAction({
  viewer: { user, homeSlug, access },
  dialogs: { pile, openRideFromHere },
}: {
  viewer: FrameUser
  dialogs: FrameDialogs
}) {
  const navigate = useNavigate()
  const current = useGreenButtonAction(user?.id, access)
  // The last branch takes whatever the ones above don't name, so a new kind of action would open
  // the ride dialog until it gets its own. Without a user, every action leads to the profile.
  const runGreenButtonAction = (action: GreenButtonAction) => {
    if (!user || action === '') void navigate(paths.profile)
    else if (action === 'pay') pile.open('qr_pay')
    else if (action === 'pos') void navigate(paths.pos(homeSlug))
    else if (action === 'store_dashboard') void navigate(paths.dashboard(homeSlug))
    else openRideFromHere()
  }
  return (
    <>
      <GreenButton
        sign={GREEN_BUTTON_ACTIONS.find(({ value }) => value === current)!.sign}
        onPress={() => runGreenButtonAction(readGreenButtonAction(user?.id, access))}
        onHold={user ? () => pile.open('green_menu') : undefined}
      />
      <PiledDialog of={pile} name="green_menu">
        {(control) => (
          <GreenMenu
            {...control}
            {...{ access, current }}
            onChoose={(action) => {
              if (user) saveGreenButtonAction(user.id, action)
              // Goes before the action, which may open another dialog on the same pile: `pay`
              // opens `qr_pay`.
              control.onClose()
              // Takes the choice as an argument, so it doesn't depend on `current` having caught
              // up with what was just saved.
              runGreenButtonAction(action)
            }}
            onSwitchAccount={() => pile.replace('green_menu', 'accounts')}
          />
        )}
      </PiledDialog>
    </>
  )
}
