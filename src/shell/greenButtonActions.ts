import { useSyncExternalStore } from 'react'
import { readStored, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'

/** What the header's green button does for a user; an empty text means nothing special. */
export type GreenButtonAction = '' | 'pay' | 'pos' | 'store_dashboard' | 'transport'

export const GREEN_BUTTON_ACTIONS: { value: GreenButtonAction; label: string; sign: string }[] = [
  { value: '', label: 'Sin acción especial', sign: '🟢' },
  { value: 'pay', label: '💵 Pagar (scanner QR)', sign: '💵' },
  { value: 'pos', label: '🏪 POS de mi tienda', sign: '🏪' },
  { value: 'store_dashboard', label: '📈 Panel de tienda', sign: '📈' },
  { value: 'transport', label: '🚗 Transporte', sign: '🚗' },
]

const keyOf = (userId: string) => `green_button_action_${userId}`

export interface StoreAccess {
  canUsePos: boolean
  canUseDashboard: boolean
}

export const isAllowed = (action: GreenButtonAction, access: StoreAccess): boolean =>
  action === 'pos' ? access.canUsePos : action === 'store_dashboard' ? access.canUseDashboard : true

/** The saved action, if it exists and the user's rights allow it. */
export function readGreenButtonAction(
  userId: string | undefined,
  access: StoreAccess,
): GreenButtonAction {
  const saved = userId ? readStored(keyOf(userId)) : ''
  const known = GREEN_BUTTON_ACTIONS.find(({ value }) => value === saved)?.value ?? ''
  return isAllowed(known, access) ? known : ''
}

const { watch, tell } = createListeners()

function subscribe(listener: () => void) {
  const leave = watch(listener)
  window.addEventListener('storage', listener)
  return () => {
    leave()
    window.removeEventListener('storage', listener)
  }
}

/** `readGreenButtonAction`, kept current: the profile and other tabs change it too. */
export const useGreenButtonAction = (userId: string | undefined, access: StoreAccess) =>
  useSyncExternalStore(subscribe, () => readGreenButtonAction(userId, access))

export function saveGreenButtonAction(userId: string, action: GreenButtonAction): void {
  writeStored(keyOf(userId), action)
  tell()
}
