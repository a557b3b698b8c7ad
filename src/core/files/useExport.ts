import { useState } from 'react'
import { logFailure, wasSaid } from '@/core/net/failures'
import { toast } from '@/ui/overlays/toast'

export interface Export {
  /** Reads what the file needs, and saves it. */
  write: () => Promise<unknown>
  success?: string
  failure: string
}

/** Saves a file and says how it went; resolves to whether it worked. */
export async function runExport({ write, success, failure }: Export): Promise<boolean> {
  try {
    await write()
  } catch (error) {
    logFailure(failure, error)
    if (!wasSaid(error)) toast.error(failure)
    return false
  }
  if (success) toast.success(success)
  return true
}

/** `runExport` for a button, which shows that it is busy meanwhile. */
export function useExport(job: Export) {
  const [isRunning, setIsRunning] = useState(false)
  const run = () => {
    setIsRunning(true)
    void runExport(job).then(() => setIsRunning(false))
  }
  return { run, isRunning }
}
