/*
 * Lays out what a person submitted for verification: the pictures of the document and the selfie,
 * then the data read from them. Paper draws one picture with its caption, and Papers arranges them
 * in five columns, three for a document side and two for what stands next to it. On narrow screens
 * they stack.
 */
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { cx } from '@/ui/cx'
import type { QueuedVerification } from '../kycRecords'
import { nameOf } from './Submission'

function Paper({
  address,
  caption,
  alt = caption,
  className,
}: {
  address: string | null | undefined
  caption: string
  /**
   * Falls back to the caption, as for the selfie; the document sides give their own.
   */
  alt?: string
  className?: string
}) {
  // A picture that wasn't submitted leaves out the whole figure, caption included, so no broken
  // image shows.
  if (!address) return null
  const source = mediaUrl(address)
  // If safeHref gives nothing for the address, the picture is shown without a link around it.
  const href = safeHref(source)
  // Built once, because it appears either inside the link or alone.
  const picture = (
    <img
      src={source}
      alt={alt}
      className="h-48 w-full rounded-card border border-line bg-raised object-contain lg:h-[27dvh]"
    />
  )
  return (
    <figure className={cx('grid min-w-0 content-start gap-1.5', className)}>
      {href ? (
        <a href={href} target="_blank" rel="noopener noreferrer">
          {picture}
        </a>
      ) : (
        picture
      )}
      <figcaption className="text-note text-soft">{caption}</figcaption>
    </figure>
  )
}

/** The pictures of a submission, and the data read from them. */
export function Papers({ of: one }: { of: QueuedVerification }) {
  // Missing data becomes an empty object, which has no keys, so the OCR block below is left out
  // instead of showing "{}".
  const read = one.ocr_extracted_data ?? {}
  return (
    <div className="grid gap-4 sm:grid-cols-5">
      <h2 className="text-section max-lg:hidden sm:col-span-5">
        {nameOf(one)}
        {one.ci_full && <span className="ml-3 font-normal text-soft">Cédula: {one.ci_full}</span>}
      </h2>
      <Paper
        address={one.document_front_url}
        caption="Cédula (frontal)"
        alt="Documento frontal"
        className="sm:col-span-3"
      />
      <Paper address={one.selfie_url} caption="Selfie" className="sm:col-span-2" />
      <Paper
        address={one.document_back_url}
        caption="Cédula (reverso)"
        alt="Documento reverso"
        className="sm:col-span-3"
      />
      {Object.keys(read).length > 0 && (
        <figure className="grid min-w-0 content-start gap-1.5 sm:col-span-2">
          <pre className="rounded-card bg-raised p-4 text-note wrap-anywhere whitespace-pre-wrap text-soft">
            {JSON.stringify(read, null, 2)}
          </pre>
          <figcaption className="text-note text-soft">Datos OCR</figcaption>
        </figure>
      )}
    </div>
  )
}
