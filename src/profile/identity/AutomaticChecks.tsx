/*
 * Shows what the text extraction and the face comparison found, or a button to run whichever has
 * no result yet. Both results are read from `verification` and not from the answers to the writes,
 * so each write names the status query as one to refresh. When the parent passes the new record
 * down, the result takes the place of its button.
 */
import { ScanFace, ScanText } from 'lucide-react'
import type { ReactNode } from 'react'
import { toNumber } from '@/core/numbers'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import type { KycOcrData, KycVerification } from '../kycRecords'
import { extractText, kycStatusQuery, matchFaces } from './queries'
import { likenessOf } from './rules'

/**
 * The order here is the order on screen. The keys are checked against KycOcrData, and a field that
 * isn't listed here isn't shown.
 */
const OCR_LABELS: [keyof KycOcrData, string][] = [
  ['cedula', 'Cédula'],
  ['nombres', 'Nombres'],
  ['apellidos', 'Apellidos'],
  ['fecha_nacimiento', 'Fecha nac.'],
  ['sexo', 'Sexo'],
  ['nacionalidad', 'Nacionalidad'],
]

/**
 * The keys must be the words that `likenessOf` returns: 'high' from 70, 'middle' from 40 and 'low'
 * below that. A score of 55 thus gets the 'middle' colour and note.
 */
const LIKENESS = {
  high: {
    colour: 'text-good',
    note: 'Alta probabilidad de que el selfie y la foto de cédula correspondan a la misma persona.',
  },
  middle: {
    colour: 'text-coin',
    note: 'Resultado intermedio. Un administrador revisará manualmente.',
  },
  low: { colour: 'text-bad', note: 'Baja coincidencia. Un administrador revisará manualmente.' },
}

/** The results of a submission's two automatic checks, with a button for each that didn't run. */
export function AutomaticChecks({ verification }: { verification: KycVerification }) {
  const { document_front_url, selfie_url, ocr_extracted_data: text } = verification
  // An absent score and a null one both become null, so one comparison is enough below. The test
  // is against null because 0 is a real result: it must show its bar and not the button.
  const score = verification.face_match_score ?? null
  const extraction = useWrite({
    send: () => extractText(verification),
    refreshes: [kycStatusQuery.queryKey],
    success: 'Datos extraídos correctamente',
    failure: 'Error al extraer datos',
  })
  const comparison = useWrite({
    send: () => matchFaces(verification),
    refreshes: [kycStatusQuery.queryKey],
    // An absent `match` reads as "No coincide" and an absent score as 0. An answer of { match:
    // true, confidence_score: 82 } gives "Comparación facial: Coincide (82%)".
    success: ({ match, confidence_score }) =>
      `Comparación facial: ${match ? 'Coincide' : 'No coincide'} (${confidence_score ?? 0}%)`,
    failure: 'Error en comparación facial',
  })
  // The button stays enabled without a picture, so that a press can explain what is missing.
  const extract = () => {
    if (document_front_url) void extraction.run()
    else toast.error('No hay imagen de documento disponible')
  }
  // A comparison needs both pictures, while the extraction above needs only the front of the card.
  const compare = () => {
    if (document_front_url && selfie_url) void comparison.run()
    else toast.error('Faltan imágenes para comparar')
  }

  // For each check, either the result or the button is shown. An empty `text` object counts as a
  // result, so its card appears without rows and the button goes.
  return (
    <>
      {text && <ExtractedText text={text} />}
      {score !== null && <Likeness score={toNumber(score)} />}
      {!text && (
        <Button look="quiet" icon={<ScanText />} isBusy={extraction.isRunning} onClick={extract}>
          {extraction.isRunning ? 'Extrayendo datos...' : 'Extraer datos con IA'}
        </Button>
      )}
      {score === null && (
        <Button look="quiet" icon={<ScanFace />} isBusy={comparison.isRunning} onClick={compare}>
          {comparison.isRunning ? 'Comparando rostros...' : 'Verificar coincidencia facial'}
        </Button>
      )}
    </>
  )
}

/**
 * The frame shared by both results. The note stands below the content, where it qualifies what was
 * found.
 */
const Finding = (props: { title: string; note: string; children: ReactNode }) => (
  <Card className="grid gap-3">
    <h4 className="font-semibold">{props.title}</h4>
    {props.children}
    <p className="text-note text-faint">{props.note}</p>
  </Card>
)

/**
 * Fields that are absent or empty are left out together with their label. With only `cedula` and
 * `sexo` filled, the list has two entries.
 */
const ExtractedText = ({ text }: { text: KycOcrData }) => (
  <Finding
    title="Datos extraídos automáticamente"
    note="Estos datos fueron extraídos automáticamente por IA. Un administrador los verificará manualmente."
  >
    <dl className="grid grid-cols-2 gap-3 sm:grid-cols-3">
      {OCR_LABELS.filter(([field]) => text[field]).map(([field, label]) => (
        <div key={field}>
          <dt className="text-note text-soft">{label}</dt>
          <dd className={cx('wrap-anywhere', field === 'cedula' && 'font-mono')}>{text[field]}</dd>
        </div>
      ))}
    </dl>
  </Finding>
)

function Likeness({ score }: { score: number }) {
  // One class colours both the bar and the number, because `bg-current` takes the text colour of
  // the element around it. A score of 82 fills 82% of the track in the 'high' colour.
  const { colour, note } = LIKENESS[likenessOf(score)]
  return (
    <Finding title="Comparación facial" note={note}>
      <div className={cx('flex items-center gap-3 font-bold', colour)}>
        <div className="h-2 grow overflow-hidden rounded-full bg-line">
          <div className="h-full rounded-full bg-current" style={{ width: `${score}%` }} />
        </div>
        {score}%
      </div>
    </Finding>
  )
}
