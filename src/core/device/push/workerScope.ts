/** What our service workers use of their global scope: the page's types lack it. */
interface ExtendableEvent extends Event {
  /**
   * Keeps the worker alive until the promise settles; the browser may otherwise stop it halfway.
   */
  waitUntil: (work: Promise<unknown>) => void
}

interface WindowClient {
  readonly url: string
  focus: () => Promise<unknown>
}

interface WorkerEvents {
  install: ExtendableEvent
  activate: ExtendableEvent
  /**
   * `data` is null for a push without a payload, and json() throws when the text isn't JSON.
   */
  push: ExtendableEvent & { data: { json: () => unknown } | null }
  /**
   * `action` is empty when the notification itself was pressed and not one of its buttons.
   */
  notificationclick: ExtendableEvent & { action: string; notification: Notification }
  message: MessageEvent
}

interface WorkerScope {
  readonly location: Location
  readonly registration: ServiceWorkerRegistration
  readonly clients: {
    claim: () => Promise<void>
    /**
     * Without includeUncontrolled, open pages that this worker doesn't control yet would be left
     * out.
     */
    matchAll: (options: { type: 'window'; includeUncontrolled: true }) => Promise<WindowClient[]>
    openWindow: (url: string) => Promise<unknown>
  }
  skipWaiting: () => Promise<void>
  addEventListener: <Name extends keyof WorkerEvents>(
    name: Name,
    listener: (event: WorkerEvents[Name]) => void,
  ) => void
}

export const worker = self as unknown as WorkerScope
