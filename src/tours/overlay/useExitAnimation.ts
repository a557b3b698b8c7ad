import { type RefObject, useLayoutEffect } from 'react'

/** React drops an element at once; a picture of it stays behind to play its last animation. */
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
