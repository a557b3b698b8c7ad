import { atName } from '@/core/format'

/** What each of a store's people is called in a choice: of two Marías, one would get the other's hours or money. */
export const toldApart =
  <Person extends { username?: string | null }>(
    people: readonly Person[],
    nameOf: (person: Person) => string | null | undefined,
  ) =>
  (person: Person): string => {
    const name = nameOf(person) ?? ''
    const isShared = people.some((other) => other !== person && nameOf(other) === name)
    return [name, isShared && atName(person.username)].filter(Boolean).join(' ')
  }
