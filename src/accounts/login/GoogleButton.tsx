/*
 * A wide, quiet button with Google's mark, which shows a fixed busy text instead of its own while
 * loading.
 */
import { Button, type ButtonProps } from '@/ui/Button'
import { GoogleMark } from './marks'

export const GoogleButton = ({
  loading = false,
  text = 'Continuar con Google',
  ...props
}: Pick<ButtonProps, 'onClick' | 'disabled'> & { loading?: boolean; text?: string }) => (
  <Button {...props} isWide look="quiet" icon={<GoogleMark />} isBusy={loading}>
    {loading ? 'Conectando...' : text}
  </Button>
)
