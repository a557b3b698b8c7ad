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
  /** For one of many fields, in a dialog: it outlasts a page that the phone drops. */
  keptAs?: string
  /** Its fields as this page has them now. Read beside the form: a prop comes a moment late. */
  stored: Values
  /** The same, by `readNow`. None for a new record, or one that is gone. */
  readStored: () => Promise<Values | undefined>
  /** What a field, or a place inside one, shows in place of its value: `labelIn(STATES)`. */
  says?: { [Name in keyof Values]?: (value: Values[Name]) => string } & Partial<
    Record<`${string}.${string}`, (value: never) => string>
  >
}

type Says = Partial<Record<string, (value: unknown) => string>>

/** What a choice is called. */
export const labelIn =
  <Value>(options: readonly { value: Value; label: string }[]) =>
  (value: Value): string =>
    options.find((option) => option.value === value)?.label ?? String(value)

/** As the fields show it: an amount, or rows as "3 / 1, 5 / 2". */
const textOf = (value: unknown): string => {
  if (isData(value)) {
    const parts = Object.values(value).map(textOf)
    return parts.join(Array.isArray(value) ? ', ' : ' / ')
  }
  const text = String((value as string | number | null | undefined) ?? '')
  return /^\d+\.\d+$/.test(text) ? groupAmount(text) : text
}

/** Lists are compared row by row only while none came or went. */
const haveSameParts = (values: unknown[]) =>
  values.every(isData) &&
  new Set(values.map((value) => Array.isArray(value) && value.length)).size === 1

/**
 * What was typed over a known record, laid over the one that is stored now: where nobody typed, that
 * shows. `refusals` gets what a colleague did in the places that both have changed.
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
 * The form of a record that colleagues change too. `refuseIfChanged` is the `before` of the action
 * that saves it: it says beside a field what somebody else put there, and the next press saves.
 */
export function useStoredForm<Values extends object>({
  stored,
  readStored,
  says = {},
  isReady = true,
  keptAs,
  ...options
}: StoredFormOptions<Values>) {
  // What the typing began over: a read may have brought a colleague's values meanwhile.
  const [known, setKnown] = useState<Values>()
  const form = useKeptForm<Values>({
    ...options,
    keptAs: keptAs ?? null,
    initial: stored,
    isReady,
    dropsWork: true,
  })
  const isBeginning = !known || !form.isChanged
  // Not from the usual values that stand there until the record was read.
  if (isReady && !form.isSending && isBeginning && !isSame(known, stored)) setKnown(stored)

  return {
    ...form,
    refuseIfChanged: async () => {
      const now = await readStored()
      if (!known || !now || isSame(known, now)) {
        // What this save stores, also in part, must not pass for a colleague's: it begins anew after it.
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
