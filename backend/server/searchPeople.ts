import { barePhone } from '@/core/phones'
import { searchIn } from '@/core/search'

type Text = string | number | null | undefined

/** A text and, if it is a phone, its digits with the country's code or with the 0 that people dial. */
const bareForms = (text: Text) => {
  const bare = barePhone(String(text ?? ''))
  return [text, bare, bare.replace(/^\+58/, '0')]
}

/** Finds people by name, "@maria", phone or document, in whichever way the number is written. */
export function searchPeople<Person extends object>(textsOf: (person: Person) => readonly Text[]) {
  const search = searchIn<Person>((person) => textsOf(person).flatMap(bareForms))
  return (typed: string) => {
    const isNumber = /^[^\p{L}\d]*[vej]?[^\p{L}]*\d[^\p{L}]*$/iu.test(typed)
    return search(isNumber ? barePhone(typed) : typed.replace(/^\s*@/, ''))
  }
}
