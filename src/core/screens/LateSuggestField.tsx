/*
 * Shows a plain text field until the one with suggestions has loaded. It is disabled while
 * loading, but usable if loading fails. The value stays with the parent, so it survives the
 * exchange.
 */
import { Suspense } from 'react'
import { Boundary } from '@/ui/Boundary'
import type { SuggestFieldProps } from '@/ui/fields/SuggestField'
import { TextField } from '@/ui/fields/TextField'
import { lazyPart } from './lazyPart'

/**
 * A lazy component can't stay generic, so its items are typed `never` and the props are cast
 * below.
 */
const SuggestField = lazyPart<SuggestFieldProps<never>>(() =>
  import('@/ui/fields/SuggestField').then((m) => m.SuggestField),
)

/**
 * A `SuggestField` for the first view of a screen: the code for suggestions loads after the screen.
 */
export function LateSuggestField<Item>(props: SuggestFieldProps<Item>) {
  const { value, onChange, label, isLabelHidden, placeholder, className } = props
  const plain = { value, onChange, label, isLabelHidden, placeholder, className }
  return (
    <Boundary fallback={() => <TextField {...plain} />}>
      <Suspense fallback={<TextField disabled {...plain} />}>
        <SuggestField {...(props as unknown as SuggestFieldProps<never>)} />
      </Suspense>
    </Boundary>
  )
}
