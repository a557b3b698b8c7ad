import { type ReactNode, useEffect, useRef } from 'react'

/**
 * One screen of a practice, which looks like the dialog that it stands for. It takes the focus when
 * it appears.
 */
export function PracticePanel({
  label,
  header,
  notice,
  children,
}: {
  label: string
  header: ReactNode
  /** Stays visible while the rest is scrolled. */
  notice?: ReactNode
  children: ReactNode
}) {
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => panel.current?.focus(), [])
  return (
    <div
      ref={panel}
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      className="flex max-h-full w-full max-w-md flex-col overflow-hidden rounded-t-[28px] border border-line bg-panel shadow-2xl outline-none min-[30.0625rem]:rounded-[24px]"
    >
      <header className="flex items-center gap-3 px-5 pt-4 pb-2">{header}</header>
      {notice && <div className="px-5 pt-1 pb-2">{notice}</div>}
      <div className="grid min-h-0 auto-rows-max gap-4 overflow-y-auto overscroll-contain px-5 pt-2 pb-[max(1.25rem,env(safe-area-inset-bottom))]">
        {children}
      </div>
    </div>
  )
}

export const PanelTitle = ({ children }: { children: ReactNode }) => (
  <h2 className="min-w-0 flex-1 text-[1.25rem] leading-tight font-extrabold tracking-tight">
    {children}
  </h2>
)
