/*
 * Shows a link in a read-only field beside a copy button. Focusing the field selects its text, so
 * the link can also be copied by hand.
 */
import { CopyButton } from '@/core/links/CopyButton'
import { selectText } from '@/ui/fields/selectText'
import { TextField } from '@/ui/fields/TextField'

export const LinkToCopy = ({
  label,
  link,
  success,
}: {
  label: string
  link: string
  success: string
}) => (
  <div className="grid grid-cols-[minmax(0,1fr)_auto] items-end gap-2">
    <TextField
      readOnly
      label={label}
      value={link}
      onChange={() => undefined}
      onFocus={selectText}
    />
    <CopyButton look="main" text={link} success={success} failure="No se pudo copiar el link">
      Copiar
    </CopyButton>
  </div>
)
