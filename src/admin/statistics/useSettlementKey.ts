import { useState } from 'react'
import type { Payable } from './queries'

const newKey = () => `manual-${Date.now()}`
const nameOf = ({ pool, source, operation_type }: Payable) =>
  [pool, source, operation_type].join('/')

/**
 * The key that keeps the back end from paying twice. Each kind of payment has its own, which stays the same for
 * another try. A key typed by the owner is used for all.
 */
export function useSettlementKey(initial: Payable) {
  const [{ name, keys, typed }, setState] = useState(() => ({
    name: nameOf(initial),
    keys: { [nameOf(initial)]: newKey() },
    typed: '',
  }))
  const renew = () => setState((now) => ({ ...now, keys: { [now.name]: newKey() }, typed: '' }))
  return {
    key: typed || keys[name]!,
    type: (text: string) => (text ? setState((now) => ({ ...now, typed: text })) : renew()),
    /** Chooses another kind of payment. */
    choose: (next: Payable) =>
      setState((now) => {
        const chosen = nameOf(next)
        return { ...now, name: chosen, keys: { [chosen]: newKey(), ...now.keys } }
      }),
    renew,
  }
}
