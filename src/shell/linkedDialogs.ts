/*
 * Maps the "open" parameter of an address to a dialog whose code is imported on demand. One
 * function checks the parameter against the keys of the table, and the other builds on it to wait
 * for that one dialog. A new key in the table is therefore at once a name that addresses can use.
 */
import { lazyPart } from '@/core/screens/lazyPart'

/** The dialogs that an address can open over any screen: `?open=send`. */
export const LINKED_DIALOGS = {
  send: lazyPart(() => import('@/wallet/SendFiresModal').then((m) => m.SendFiresModal)),
  buy: lazyPart(() => import('@/wallet/BuyFiresModal').then((m) => m.BuyFiresModal)),
  receive: lazyPart(() => import('@/wallet/ReceiveFiresModal').then((m) => m.ReceiveFiresModal)),
  withdraw: lazyPart(() => import('@/wallet/WithdrawModal').then((m) => m.WithdrawModal)),
  experience: lazyPart(() =>
    import('./frame/ExperienceInfoModal').then((m) => m.ExperienceInfoModal),
  ),
  buy_experience: lazyPart(() =>
    import('@/wallet/BuyExperienceModal').then((m) => m.BuyExperienceModal),
  ),
  cart: lazyPart(() => import('@/storefront/GlobalCartDrawer').then((m) => m.GlobalCartDrawer)),
}

/** The dialog that an address names; undefined without one. */
export function linkedDialog(search: URLSearchParams): keyof typeof LINKED_DIALOGS | undefined {
  const name = search.get('open')
  // Object.hasOwn leaves out inherited names: ?open=toString gives undefined, where an "in" check
  // would let it through. The cast below rests on this.
  const isKnown = name !== null && Object.hasOwn(LINKED_DIALOGS, name)
  return isKnown ? (name as keyof typeof LINKED_DIALOGS) : undefined
}

export async function loadLinkedDialog(search: URLSearchParams): Promise<void> {
  const name = linkedDialog(search)
  if (name) await LINKED_DIALOGS[name].whenLoaded()
}
