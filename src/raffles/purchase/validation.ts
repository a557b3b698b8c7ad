import { HttpFailure } from '@/core/net/failures'

/** What is wrong, from a refusal's `errors`: a text, a list, or texts by field. */
function validationDetail(errors: unknown): string | undefined {
  if (typeof errors === 'string') return errors
  if (Array.isArray(errors)) return errors.join(' | ')
  const [first] = Object.values(errors ?? {})
  const detail: unknown = Array.isArray(first) ? first[0] : first
  return typeof detail === 'string' ? detail : undefined
}

/** For a call's `catch`: the error then says what is wrong instead of "Validation error". */
export function withValidationDetail(error: unknown): never {
  if (!(error instanceof HttpFailure) || error.body?.message !== 'Validation error') throw error
  const { method, path, status, body } = error
  throw new HttpFailure(method, path, status, { error: validationDetail(body.errors) })
}
