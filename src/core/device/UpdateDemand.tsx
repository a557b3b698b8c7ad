/*
 * Mounts the update dialog once version details arrive through the callback given to
 * `setOpenUpdateDialog`, and shows nothing until then. The callback is registered before the
 * native check starts, and withdrawn on unmount.
 */
import { Suspense, useEffect, useState } from 'react'
import { type AppVersionInfo, setOpenUpdateDialog } from '@/core/net/http'
import { lazyPart } from '@/core/screens/lazyPart'
import { checkNativeVersion } from './nativeStart'

const UpdateRequiredModal = lazyPart(() =>
  import('./android/UpdateRequiredModal').then((m) => m.UpdateRequiredModal),
)

/** Covers the application when the back end no longer accepts the installed version. */
export function UpdateDemand() {
  const [update, setUpdate] = useState<AppVersionInfo | null>(null)
  useEffect(() => {
    // A plain variable, because the callback must answer at once whether this demand is the first,
    // and a state update may run later.
    let isDemanded = false
    setOpenUpdateDialog((info) => {
      const isNew = !isDemanded
      isDemanded = true
      // Later details are laid over earlier ones, so a field that a new report leaves out keeps
      // its value.
      setUpdate((known) => ({ ...known, ...info }))
      return isNew
    })
    void checkNativeVersion()
    return () => setOpenUpdateDialog(undefined)
  }, [])
  return (
    update && (
      <Suspense>
        <UpdateRequiredModal update={update} />
      </Suspense>
    )
  )
}
