import { useState } from 'react'

type Photos = Partial<Record<string, File>>
// Outside React, because a driver may look at another screen meanwhile.
const unsent: Partial<Record<string, Photos>> = {}

/**
 * The photos of one step that haven't arrived, by request. They are kept, as a driver can't take
 * them again.
 */
export function useUnsentPhotos(step: string) {
  const [photos, setPhotos] = useState<Photos>(() => unsent[step] ?? {})
  return {
    photos,
    /** Without a photo, the kept one is deleted. */
    keepPhoto: (requestId: string, photo?: File) =>
      setPhotos((unsent[step] = { ...unsent[step], [requestId]: photo })),
  }
}
