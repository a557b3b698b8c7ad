import { barePhone } from '@/core/phones'
import { searchIn } from '@/core/search'

type Text = string | number | null | undefined

/** Also as people dial it: "0412…". */
const bareForms = (text: Text) => {
  const bare = barePhone(String(text ?? ''))
  return [text, bare, bare.replace(/^\+58/, '0')]
}

/** A search that knows phones and documents however they are written, and "@maria". */
export function searchPeople<Person extends object>(textsOf: (person: Person) => readonly Text[]) {
  const search = searchIn<Person>((person) => textsOf(person).flatMap(bareForms))
  return (typed: string) => {
    const isNumber = /^[^\p{L}\d]*[vej]?[^\p{L}]*\d[^\p{L}]*$/iu.test(typed)
    return search(isNumber ? barePhone(typed) : typed.replace(/^\s*@/, ''))
  }
}
