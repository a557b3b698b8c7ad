import { type FailureText, getBackendErrorMessage, HttpFailure } from '@/core/net/failures'

/** These games say a failure in the browser's own dialog, unless it was said already. */
export function alertFailure(failure: unknown, fallback: FailureText): void {
  if (failure instanceof HttpFailure && failure.wasSaid) return
  window.alert(getBackendErrorMessage(failure, fallback))
}
