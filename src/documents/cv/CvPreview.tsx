import { useState } from 'react'
import { useSettled } from '@/core/screens/useSettled'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { PageSpinner, Spinner } from '@/ui/Spinner'
import type { CvContent } from '../cvRecords'
import { PageToEnlarge } from '../paper/PageToEnlarge'
import { usePreviewCvTemplate } from './queries'

const PAUSE_MS = 600

/** The CV as it will print. The last version stays until the next one is there. */
export function CvPreview({ content, isInView }: { content: CvContent; isInView: boolean }) {
  const settled = useSettled(content, PAUSE_MS)
  const [mayAsk, setMayAsk] = useState(isInView)
  // Reads only while it is visible. When it becomes visible, it waits until the text has settled.
  if (mayAsk !== isInView && (!isInView || settled === content)) setMayAsk(isInView)
  const read = usePreviewCvTemplate(settled, { enabled: mayAsk })
  const [page, setPage] = useState<{ html: string; format: string }>()
  if (read.data !== undefined && read.data !== page?.html) {
    setPage({ html: read.data, format: settled.style_config.pageFormat })
  }
  const isFailed = hasFailed(read)
  return (
    <section aria-label="Vista previa" className="relative grid grid-cols-1 gap-3">
      {isFailed && <ReadFailure read={read} failure="No pudimos actualizar la vista previa" />}
      {page ? (
        <div className="overflow-y-auto rounded-card bg-soft/25 p-2 lg:max-h-[calc(100dvh-var(--bar-top)-6.5rem)] lg:p-3">
          <PageToEnlarge {...page} />
        </div>
      ) : (
        !isFailed && <PageSpinner />
      )}
      {page && read.isFetching && (
        <Spinner label="Actualizando" className="absolute top-5 right-14 text-faint" />
      )}
    </section>
  )
}
