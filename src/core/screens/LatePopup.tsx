import {
  cloneElement,
  type ComponentProps,
  type ReactElement,
  type ReactNode,
  Suspense,
  useState,
} from 'react'
import { Boundary } from './Boundary'

/**
 * A button whose menu or popover loads with the first press, since one weighs more than a small
 * page. `children` get the button as the popup's `trigger`; the popup has `startsOpen`.
 */
export function LatePopup({
  trigger,
  preload,
  children,
}: {
  trigger: ReactElement
  preload: () => void
  children: (trigger: ReactElement) => ReactNode
}) {
  const [wasPressed, setWasPressed] = useState(false)
  const button = cloneElement(trigger as ReactElement<ComponentProps<'button'>>, {
    onPointerEnter: preload,
    onClick: () => setWasPressed(true),
  })
  if (!wasPressed) return button
  return (
    <Boundary fallback={() => button}>
      <Suspense fallback={button}>{children(trigger)}</Suspense>
    </Boundary>
  )
}
