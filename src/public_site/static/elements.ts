/** Finds an element that a static page's own markup is known to hold. */
export const one = <Found extends HTMLElement>(selector: string, within: ParentNode = document) =>
  within.querySelector<Found>(selector)!

export const all = <Found extends HTMLElement>(selector: string) => [
  ...document.querySelectorAll<Found>(selector),
]

export function markCurrent(links: HTMLElement[], current?: HTMLElement): void {
  for (const link of links) link.setAttribute('aria-current', String(link === current))
}
