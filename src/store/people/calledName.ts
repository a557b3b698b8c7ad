import { displayText } from '@/core/format'

/** The name that an account gets when it registers by SMS. Staff can't tell by it who that is. */
const GENERATED_NAME = /^u\d{6,}$/

/** The name by which staff call somebody; their phone, while the account has only a generated name. */
export function calledName(given: unknown, phone: string | null | undefined): string {
  const name = displayText(given)
  return (GENERATED_NAME.test(name) && phone) || name
}
