import { useEffect, useState } from 'react'
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { cx } from '@/ui/cx'

/** The video waits until the page itself has loaded. */
const PATIENCE_MS = 1500

function wantsNoVideo(): boolean {
  const { connection } = navigator as {
    connection?: { saveData?: boolean; effectiveType?: string }
  }
  return (
    prefersNoMotion() ||
    connection?.saveData === true ||
    connection?.effectiveType?.includes('2g') === true
  )
}

/** A silent video in a loop, which covers its parent. It fades in once it can play. */
export function BackgroundVideo({ files }: { files: string[] }) {
  const [isDue, setIsDue] = useState(false)
  const [isPlaying, setIsPlaying] = useState(false)

  useEffect(() => {
    if (wantsNoVideo()) return
    const timer = setTimeout(() => setIsDue(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])

  return (
    isDue && (
      <video
        autoPlay
        muted
        loop
        playsInline
        onPlaying={() => setIsPlaying(true)}
        className={cx(
          'absolute inset-0 size-full object-cover transition-opacity duration-1000',
          !isPlaying && 'opacity-0',
        )}
      >
        {files.map((file) => (
          <source key={file} src={file} type={`video/${file.split('.').at(-1)}`} />
        ))}
      </video>
    )
  )
}
