import { type RefObject, useLayoutEffect } from 'react'

/** Plays an element's last animation on a copy, as React removes the element at once. */
export function useExitAnimation(ref: RefObject<HTMLElement | null>, className: string): void {
  useLayoutEffect(() => {
    const element = ref.current!
    return () => {
      const picture = element.cloneNode(true) as HTMLElement
      picture.inert = true
      picture.ariaHidden = 'true'
      picture.classList.add(className)
      picture.addEventListener('animationend', () => picture.remove())
      document.body.append(picture)
    }
  }, [ref, className])
}
