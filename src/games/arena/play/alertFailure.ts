import { type FailureText, getBackendErrorMessage, HttpFailure } from '@/core/net/failures'

/** Says a failure in the browser's own dialog, as these games do, unless it was said already. */
export function alertFailure(failure: unknown, fallback: FailureText): void {
  if (failure instanceof HttpFailure && failure.wasSaid) return
  window.alert(getBackendErrorMessage(failure, fallback))
}
