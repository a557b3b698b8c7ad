import { Check, Copy } from 'lucide-react'
import { Button, type ButtonProps } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import { useCopy } from './clipboard'

/** Copies a text and says so for two seconds. */
export function CopyButton({
  text,
  copiedLabel = '¡Copiado!',
  success,
  failure,
  onPress,
  children,
  ...props
}: Omit<ButtonProps, 'onClick' | 'icon'> & {
  text: string
  copiedLabel?: string
  /** Toasts, for where the button's own mark isn't enough. */
  success?: string
  failure?: string
  onPress?: () => void
}) {
  const { copied, copy } = useCopy()
  const press = async () => {
    onPress?.()
    const isDone = await copy(text)
    if (isDone && success) toast.success(success)
    if (!isDone && failure) toast.error(failure)
  }
  return (
    <Button look="quiet" {...props} icon={copied ? <Check /> : <Copy />} onClick={press}>
      {copied ? copiedLabel : children}
    </Button>
  )
}
