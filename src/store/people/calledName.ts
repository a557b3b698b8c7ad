import { displayText } from '@/core/format'

/** What who registers by SMS is called until they choose a name: nobody at the door knows it. */
const GENERATED_NAME = /^u\d{6,}$/

/** How staff call somebody out, or ring them up: by their phone, while an account has no name yet. */
export function calledName(given: unknown, phone: string | null | undefined): string {
  const name = displayText(given)
  return (GENERATED_NAME.test(name) && phone) || name
}
