import type { ComponentProps, ReactNode } from 'react'
import { UnsavedNote } from '@/core/writes/UnsavedNote'
import { Notice } from '@/ui/Badge'
import { hasFailed, type Read, Retry } from '@/ui/lists/Loaded'

/** Fields that Enter sends. The dialog holds their state, and errors are toasts. */
export const EnterForm = ({
  onSend,
  className = 'grid gap-4',
  ...props
}: Omit<ComponentProps<'form'>, 'onSubmit'> & { onSend: () => void }) => (
  <form
    noValidate
    {...props}
    className={className}
    onSubmit={(event) => {
      event.preventDefault()
      onSend()
    }}
  />
)

export const BOX = 'grid gap-3 rounded-card border border-line p-4'

export const Intro = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="grid gap-1">
    <h3 className="text-section">{title}</h3>
    <p className="text-soft">{children}</p>
  </div>
)

export const Points = ({ title, points }: { title: string; points: string[] }) => (
  <Notice title={title}>
    <ul className="mt-1 list-disc pl-4 text-soft">
      {points.map((point) => (
        <li key={point}>{point}</li>
      ))}
    </ul>
  </Notice>
)

/** "Cancelar" beside the button that sends, which gets more room for its longer text. */
export const ButtonPair = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-[auto_1fr] gap-3 *:last:px-2">{children}</div>
)

/** Stands above fields whose record couldn't be read, or which hold changes from before a reload. */
export const RecordNotes = ({
  read,
  isRestored,
}: {
  read: Read<unknown>
  isRestored?: boolean
}) => (
  <>
    {isRestored && <UnsavedNote />}
    {/* The fields stay, but can't be saved. */}
    {hasFailed(read) && (
      <div role="alert">
        <Notice tone="warning" title="No pudimos leer tus datos">
          <p className="mb-2 text-soft">Podrás guardar en cuanto carguen.</p>
          <Retry read={read} />
        </Notice>
      </div>
    )}
  </>
)
