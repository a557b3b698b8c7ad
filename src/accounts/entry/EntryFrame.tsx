import type { ReactNode } from 'react'
import { BackgroundVideo } from './BackgroundVideo'

/**
 * The frame of the screens that lead into the application: a night sky with a planet, which
 * turns once its video has loaded.
 */
export function EntryFrame({
  still,
  video = [],
  children,
}: {
  /** The video's first picture. It stands alone if there is no video. */
  still: string
  video?: string[]
  children: ReactNode
}) {
  return (
    <main className="isolate grid min-h-dvh place-items-center bg-veil px-4 py-8 text-white">
      <div
        aria-hidden
        className="fixed inset-x-0 top-0 -z-10 h-lvh bg-veil bg-cover bg-center"
        style={{ backgroundImage: `url(${still})` }}
      >
        {video.length > 0 && <BackgroundVideo files={video} />}
        <div className="absolute inset-0 bg-veil/60" />
      </div>
      <div className="grid w-full max-w-100 animate-appear grid-cols-1 gap-6">{children}</div>
    </main>
  )
}

/** The logo with a small moon around it. */
export const Emblem = () => (
  <span className="relative mx-auto grid size-22 place-items-center">
    <span className="absolute inset-0 animate-[spin_16s_linear_infinite] rounded-full border border-white/25">
      <span className="absolute -top-1 left-1/2 size-2 -translate-x-1/2 rounded-full bg-white" />
    </span>
    <img src="/logo.svg" alt="" className="size-16" />
  </span>
)
