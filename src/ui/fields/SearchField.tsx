import { Search, X } from 'lucide-react'
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { useTimeout } from '@/ui/useTimeout'
import { inputClass } from './Field'

/** A search field. `onChange` gets the text when the typing pauses, or with Enter. */
export function SearchField({
  label,
  placeholder = label,
  value,
  onChange,
  pauseMs = 250,
  className,
}: {
  label: string
  placeholder?: string
  value: string
  onChange: (value: string) => void
  pauseMs?: number
  className?: string
}) {
  const [text, setText] = useState(value)
  const [told, setTold] = useState(value)
  const [seen, setSeen] = useState(value)
  if (value !== seen) {
    setSeen(value)
    // The new value answers an earlier text. Whatever was typed since then is newer, and stays.
    if (text === told) setText(value)
    setTold(value)
  }

  const tell = (next: string) => {
    setText(next)
    setTold(next)
    onChange(next)
  }
  useTimeout(text === told ? null : pauseMs, () => tell(text), text)

  return (
    <div className={cx('relative grid min-w-0 items-center', className)}>
      <Search className="pointer-events-none absolute left-3.5 size-4.5 text-faint" />
      <input
        type="search"
        aria-label={label}
        placeholder={placeholder}
        autoComplete="off"
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // Inside a form, Enter would send it.
          event.preventDefault()
          tell(text)
        }}
        className={cx(
          inputClass,
          'min-h-11! pl-10 text-ellipsis [&::-webkit-search-cancel-button]:hidden',
          text && 'pr-10',
        )}
      />
      {text && (
        <span className="absolute right-0">
          <IconButton isPlain label="Borrar la búsqueda" icon={<X />} onClick={() => tell('')} />
        </span>
      )}
    </div>
  )
}
