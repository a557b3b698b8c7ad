/*
 * Turns what somebody types into a search over customers and hands the result to the parent. The
 * text itself is the only state kept here.
 */
import { useState } from 'react'
import { searchIn } from '@/core/search'
import type { Customer } from '@/store/people/customers'
import { SearchField } from '@/ui/fields/SearchField'

/**
 * A phone stored as "+584145550102" is also searched as "04145550102".
 */
const customerSearch = searchIn(
  ({ display_name, full_name, username, ci_full, phone, email }: Customer) => [
    display_name,
    full_name,
    username,
    ci_full,
    email,
    phone,
    // As people dial it.
    phone?.replace('+58', '0'),
  ],
)

/** Finds somebody among customers that are all at hand. */
export function CustomerSearch({
  onChange,
}: {
  onChange: (keeps: ReturnType<typeof customerSearch>) => void
}) {
  const [text, setText] = useState('')
  return (
    <SearchField
      label="Buscar cliente"
      className="mb-3 sm:max-w-md"
      value={text}
      onChange={(typed) => {
        setText(typed)
        onChange(customerSearch(typed))
      }}
    />
  )
}
