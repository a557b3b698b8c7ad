import { useState } from 'react'
import { flushSync } from 'react-dom'
import { isData, isSame } from '@/core/writes/useForm'
import { type KeptFormOptions, useKeptForm } from '@/core/writes/useKeptForm'
import { groupAmount } from '@/ui/fields/cleanAmount'
import { refuseIfChanged } from './useStoredRow'

export interface StoredFormOptions<Values extends object> extends Omit<
  KeptFormOptions<Values>,
  'initial' | 'dropsWork' | 'keptAs'
> {
  /** For a long form in a dialog: the name under which its fields are kept if the phone drops the page. */
  keptAs?: string
  /** The stored values as this page has them. */
  stored: Values
  /** Reads the stored values again with `readNow`; undefined for a new or a deleted record. */
  readStored: () => Promise<Values | undefined>
  /** How to name a value in a message about a colleague's change: `labelIn(STATES)`. */
  says?: { [Name in keyof Values]?: (value: Values[Name]) => string } & Partial<
    Record<`${string}.${string}`, (value: never) => string>
  >
}

type Says = Partial<Record<string, (value: unknown) => string>>

/** The label of a chosen value. */
export const labelIn =
  <Value>(options: readonly { value: Value; label: string }[]) =>
  (value: Value): string =>
    options.find((option) => option.value === value)?.label ?? String(value)

/** A value as the fields show it: an amount, or rows as "3 / 1, 5 / 2". */
const textOf = (value: unknown): string => {
  if (isData(value)) {
    const parts = Object.values(value).map(textOf)
    return parts.join(Array.isArray(value) ? ', ' : ' / ')
  }
  const text = String((value as string | number | null | undefined) ?? '')
  return /^\d+\.\d+$/.test(text) ? groupAmount(text) : text
}

/** Whether values can be compared part by part. For lists, that needs the same number of rows. */
const haveSameParts = (values: unknown[]) =>
  values.every(isData) &&
  new Set(values.map((value) => Array.isArray(value) && value.length)).size === 1

/**
 * Lays the typed changes of a known record over the stored one. Where both have changed, the typed value
 * stays, and `refusals` gets a text about the colleague's.
 */
function layOver(
  versions: [typed: unknown, known: unknown, now: unknown],
  says: Says,
  refusals: Map<string, string>,
  place = '',
): unknown {
  const [typed, known, now] = versions
  if (isSame(typed, known)) return now
  if (isSame(now, known)) return typed
  if (!says[place] && haveSameParts(versions)) {
    const [mine, before, theirs] = versions as Record<string, unknown>[]
    const parts = Object.keys(mine!).map((name) => {
      const inside = place ? `${place}.${name}` : name
      return [name, layOver([mine![name], before![name], theirs![name]], says, refusals, inside)]
    })
    return Array.isArray(typed) ? parts.map(([, part]) => part) : Object.fromEntries(parts)
  }
  const say = says[place] ?? textOf
  if (say(now) !== say(typed)) {
    refusals.set(place, say(now) ? `puso «${say(now)}»` : 'vació este campo')
  }
  return typed
}

/**
 * The form of a record that colleagues may change too. `refuseIfChanged` is the `before` of its action: it
 * shows a colleague's change beside the field, and only the next press saves.
 */
export function useStoredForm<Values extends object>({
  stored,
  readStored,
  says = {},
  isReady = true,
  keptAs,
  ...options
}: StoredFormOptions<Values>) {
  // The record as it was when the typing began. A colleague's values may have been read since.
  const [known, setKnown] = useState<Values>()
  const form = useKeptForm<Values>({
    ...options,
    keptAs: keptAs ?? null,
    initial: stored,
    isReady,
    dropsWork: true,
  })
  const isBeginning = !known || !form.isChanged
  // Until the record was read, `stored` holds only default values.
  if (isReady && !form.isSending && isBeginning && !isSame(known, stored)) setKnown(stored)

  return {
    ...form,
    refuseIfChanged: async () => {
      const now = await readStored()
      if (!known || !now || isSame(known, now)) {
        // Forgotten, so that the values stored by this save don't count as a colleague's change.
        setKnown(undefined)
        return
      }
      const refusals = new Map<string, string>()
      flushSync(() => {
        setKnown(now)
        form.amend(
          (edits) => layOver([edits, known, now], says as Says, refusals) as Partial<Values>,
        )
      })
      for (const [place, did] of refusals) {
        form.refuse(
          place as keyof Values & string,
          `Otra persona ${did} mientras escribías. Guarda otra vez para dejar lo tuyo.`,
        )
      }
      refuseIfChanged(known, now)
    },
  }
}
