import type { ComponentType } from 'react'

/** Each file in `gallery/` exports one section. The sections are in the order of their names. */
const SECTIONS = Object.values(
  import.meta.glob<Record<string, ComponentType>>('./gallery/*.tsx', { eager: true }),
).flatMap((file) => Object.entries(file))

/**
 * Every control in both themes, for developers. `?only=Tables` shows one section in the page's own
 * theme.
 */
export function ControlGallery() {
  const only = new URLSearchParams(window.location.search).get('only')
  const Only = SECTIONS.find(([name]) => name === only)?.[1]
  if (Only)
    return (
      <main className="mx-auto max-w-6xl p-4">
        <Only />
      </main>
    )
  return (
    <main className="grid xl:grid-cols-2">
      {['blue-cristal', 'white-sky'].map((theme) => (
        <div
          key={theme}
          data-theme={theme}
          className="glow grid min-w-0 content-start gap-8 p-4 text-ink sm:p-6"
        >
          <h1 className="text-title">{theme}</h1>
          {SECTIONS.map(([name, Section]) => (
            <Section key={name} />
          ))}
        </div>
      ))}
    </main>
  )
}
