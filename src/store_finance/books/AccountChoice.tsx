/*
 * Turns the accounts into select options whose value is the account's id. While `accounts.data` is
 * undefined, as before the first answer, the field is disabled and has no options.
 */
import { SelectField } from '@/ui/fields/SelectField'
import type { SectionProps } from './section'
import { accountLabel } from './texts'

export function AccountChoice({
  accounts,
  ...field
}: Pick<SectionProps, 'accounts'> & {
  placeholder: string
  value: string
  onChange: (accountId: string) => void
  className?: string
}) {
  const options = accounts.data?.map((one) => ({ value: one.id, label: accountLabel(one) }))
  return (
    <SelectField
      label="Cuenta"
      isLabelHidden
      disabled={!options}
      options={options ?? []}
      {...field}
    />
  )
}
