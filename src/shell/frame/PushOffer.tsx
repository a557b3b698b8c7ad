import { useEffect, useEffectEvent } from 'react'
import { endPush, getsPush, mayGetOthersPush } from '@/core/device/endPush'
import { isPushWanted, usePushNotifications } from '@/core/device/push'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { idOf } from '@/core/session/storedSession'
import { readStored, writeStored } from '@/core/storage'
import type { FrameDialogs } from './useFrameDialogs'

const PushPrompt = lazyPart(() => import('./PushPrompt').then((m) => m.PushPrompt))

const ANSWERED_KEY = 'push_permission_modal_shown'

/**
 * Offers push notifications until somebody answers on this device. From then on, the device gets
 * those of the signed-in user, without another question.
 */
export function PushOffer({ pile }: Pick<FrameDialogs, 'pile'>) {
  const { user } = useAuth()
  const { supported, permissionStatus, requestPermissionAndRegister } = usePushNotifications()
  const decide = useEffectEvent(() => {
    const isOpen = supported && permissionStatus === 'default' && !readStored(ANSWERED_KEY)
    if (user && isOpen) pile.open('push')
    else pile.close('push')
  })
  const id = idOf(user)
  // By the id alone: the user's record changes all the time, which would open a closed offer again.
  useEffect(() => decide(), [supported, permissionStatus, id])

  const followPerson = useEffectEvent(async () => {
    if (permissionStatus !== 'granted' || !id || (await getsPush(id))) return
    // A user who left without signing out would still get their notifications here.
    if (mayGetOthersPush(id)) await endPush()
    if (isPushWanted()) await requestPermissionAndRegister()
  })
  useEffect(() => void followPerson(), [permissionStatus, id])
  return (
    <PiledDialog of={pile} name="push">
      {(control) => (
        <PushPrompt
          {...control}
          onAnswered={() => writeStored(ANSWERED_KEY, 'true')}
          register={requestPermissionAndRegister}
        />
      )}
    </PiledDialog>
  )
}
