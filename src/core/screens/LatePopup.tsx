import {
  cloneElement,
  type ComponentProps,
  type ReactElement,
  type ReactNode,
  useState,
} from 'react'
import { toast } from '@/ui/overlays/toast'
import type { LazyPart } from './lazyPart'

/**
 * A button whose menu or popover (`part`) loads with the first press: each weighs more than a small
 * page. `children` get the button as the popup's `trigger`; the popup has `startsOpen`. `kind`
 * tells screen readers what the button opens.
 */
export function LatePopup<Props extends object>({
  trigger,
  part,
  kind = 'menu',
  children,
}: {
  trigger: ReactElement
  kind?: 'menu' | 'dialog'
  part: LazyPart<Props>
  children: (trigger: ReactElement) => ReactNode
}) {
  const [state, setState] = useState<'closed' | 'loading' | 'open'>('closed')
  if (state === 'open') return children(trigger)

  const open = async () => {
    if (state === 'loading') return
    setState('loading')
    try {
      await part.loadNow()
      setState('open')
    } catch {
      setState('closed')
      toast.error('No se pudo abrir. Revisa tu conexión y toca de nuevo.')
    }
  }
  // It stays the same element, so that the keyboard focus isn't lost.
  return cloneElement(trigger as ReactElement<ComponentProps<'button'>>, {
    'aria-haspopup': kind,
    'aria-busy': state === 'loading' || undefined,
    onPointerEnter: part.preload,
    onClick: () => void open(),
  })
}
