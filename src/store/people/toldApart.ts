import { atName } from '@/core/format'

/** Names the people of a store in a choice: two with the same name also show their username. */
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
