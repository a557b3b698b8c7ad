import { useState } from 'react'
import type { Payable } from './queries'

const newKey = () => `manual-${Date.now()}`
const nameOf = ({ pool, source, operation_type }: Payable) =>
  [pool, source, operation_type].join('/')

/**
 * The key under which the back end pays once. Each pool, source and operation type has its own, which
 * stays while that is tried again; one that the owner typed holds for all.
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
    /** Something else is to be paid. */
    choose: (next: Payable) =>
      setState((now) => {
        const chosen = nameOf(next)
        return { ...now, name: chosen, keys: { [chosen]: newKey(), ...now.keys } }
      }),
    renew,
  }
}
