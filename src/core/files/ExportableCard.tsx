/*
 * Frames its children in a titled card and hands the card's element to the SVG export when the
 * button is pressed. A ref links the two, so the export works on the card as it stands in the page
 * at that moment, while runExport gets the work along with the texts for success and failure.
 */
import { Download } from 'lucide-react'
import { type ReactNode, useRef } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { exportElementAsSvg } from './elementPicture'
import { runExport } from './useExport'

/** A card around a chart, with a button that saves it as an SVG picture. */
export function ExportableCard({
  title,
  note,
  fileName,
  children,
}: {
  title: string
  note?: string
  fileName: string
  children: ReactNode
}) {
  // Null until the card is mounted; the button sits inside the card, so a press comes later than
  // that.
  const card = useRef<HTMLDivElement>(null)
  const save = () =>
    runExport({
      // The ref is read when the export runs, not while rendering, when it may still be null.
      write: () => exportElementAsSvg(card.current, { fileName, backgroundColor: '#020617' }),
      success: 'SVG exportado',
      failure: 'No se pudo exportar el SVG',
    })
  return (
    <Card ref={card} role="group" aria-label={title} className="grid min-w-0 content-start gap-3">
      <div className="flex items-center justify-between">
        <h2 className="font-bold">
          {title} {note && <span className="text-note font-normal text-faint">{note}</span>}
        </h2>
        <Button
          look="plain"
          size="small"
          icon={<Download />}
          className="-mr-3 shrink-0 whitespace-nowrap"
          onClick={() => void save()}
        >
          Exportar SVG
        </Button>
      </div>
      {children}
    </Card>
  )
}
