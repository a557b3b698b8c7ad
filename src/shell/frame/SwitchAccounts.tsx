import type { ComponentProps } from 'react'
import { AccountSwitcherModal } from '@/accounts/AccountSwitcherModal'
import { LeftSales } from '@/pos/LeftSales'

/** Whoever takes the device next goes on with what was rung up at its till. */
export function SwitchAccounts(control: ComponentProps<typeof AccountSwitcherModal>) {
  return (
    <>
      <AccountSwitcherModal {...control} />
      {control.isOpen && <LeftSales />}
    </>
  )
}
