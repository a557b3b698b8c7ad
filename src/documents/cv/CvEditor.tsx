/*
 * Opens one CV for editing, with its form, style panel and preview around a single draft.
 * `CvEditor` reads the CV and mounts `OpenCv` once there is data. From there the form and the
 * style panel write into the draft, and the content that comes back from `useCvDraft` feeds them
 * and the preview. Saving and leaving go through `useCvSaving`, whose `save` is run under a name
 * such as 'pdf' or 'store', so that only the button concerned looks busy.
 */
import { Download, Palette, Save, Store } from 'lucide-react'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { formatTime } from '@/core/format'
import type { WireId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { IconButton } from '@/ui/IconButton'
import { Loaded } from '@/ui/lists/Loaded'
import { useCloseRequests } from '@/ui/overlays/layers'
import { PageSpinner } from '@/ui/Spinner'
import { useMediaQuery } from '@/ui/useMediaQuery'
import type { Cv } from '../cvRecords'
import { CvEditorForm } from './CvEditorForm'
import { CvPreview } from './CvPreview'
import { CvStylePanel } from './CvStylePanel'
import { useCv, useGenerateCvPdf } from './queries'
import { RecoveryOffer } from './RecoveryOffer'
import { isReadyToSell } from './returnLink'
import { useCvDraft } from './useCvDraft'
import { UnsavedCv, useCvSaving } from './useCvSaving'
import { ViewHeader } from './ViewHeader'

interface Ways {
  onBack: () => void
  /** Hands the CV to the store that asked for one. */
  onReturn: ((cvId: WireId) => void) | null
}

/**
 * Data is checked before the state of the read, so an editor that is already open stays mounted as
 * long as the read holds data, even if a later refresh fails.
 */
export function CvEditor({ cvId, ...ways }: Ways & { cvId: WireId }) {
  const read = useCv(cvId)
  if (read.data) return <OpenCv cv={read.data} {...ways} />
  return (
    <div className="grid gap-4">
      <ViewHeader title="Mi CV" note="" onBack={ways.onBack} />
      <Loaded read={read} failure="No pudimos abrir tu currículum" skeleton={<PageSpinner />}>
        {() => null}
      </Loaded>
    </div>
  )
}

/** The parts of the editor, of which a small screen shows one at a time. */
const PANES = [
  { value: 'form', label: 'Datos' },
  { value: 'style', label: 'Estilo' },
  { value: 'preview', label: 'Vista previa' },
] as const
type Pane = (typeof PANES)[number]['value']

/** Each part keeps its scroll position: after a look at the preview, the form is where it was. */
function usePane() {
  const [pane, setPane] = useState<Pane>('form')
  const places = useRef(new Map<Pane, number>())
  // The order matters. The scroll position is noted while the old part still fills the page, and
  // `flushSync` puts the next part in the document before the scroll, as the browser would
  // otherwise limit it to the old height. Leaving the form at 1200 for a first look at the preview
  // scrolls to 0, and turning back scrolls to 1200.
  const turnTo = (next: Pane) => {
    places.current.set(pane, window.scrollY)
    flushSync(() => setPane(next))
    window.scrollTo(0, places.current.get(next) ?? 0)
  }
  return { pane, setPane, turnTo }
}

const BESIDE = 'lg:sticky lg:top-[calc(var(--bar-top)+5.25rem)]'

function OpenCv({ cv, onBack, onReturn }: Ways & { cv: Cv }) {
  const { draft, content, isUnsaved, savedAt } = useCvDraft(cv)
  const isWide = useMediaQuery('(width >= 64rem)', { noSsr: true })
  const { pane, setPane, turnTo } = usePane()
  // A wide screen shows the form and the preview whatever `pane` says, and the style panel joins
  // them when `pane` is 'style'. A small screen shows just the part that `pane` names.
  const isShown = (one: Pane) => one === pane || (isWide && one !== 'style')
  const pdf = useGenerateCvPdf(cv.id)
  const { save, leave, dialogs } = useCvSaving(draft, isUnsaved)
  const back = () => void leave('back', onBack)
  useCloseRequests(true, back)

  // "Unsaved" comes first, as a phone cuts the end of the line.
  const progress = [
    isUnsaved && 'Cambios sin guardar',
    savedAt && `Guardado ${formatTime(savedAt)}`,
  ]
    .filter(Boolean)
    .join(' · ')

  // The last step depends on where the CV belongs. With a store waiting, the button hands the CV
  // back. A CV that already has a store or an order gets no button here. Any other CV can be
  // downloaded, and the PDF is requested after the save, since `pdf.run` is given no content of
  // its own.
  const finish = onReturn ? (
    <Button
      icon={<Store />}
      isBusy={save.isRunningFor('store')}
      onClick={() => {
        if (isReadyToSell(content.cv_data)) return leave('store', () => onReturn(cv.id))
        // The missing name is at the top of the form.
        flushSync(() => setPane('form'))
        // Works on the form that `flushSync` has just shown. `turnTo` would return to the old
        // scroll position instead of the top.
        window.scrollTo(0, 0)
      }}
    >
      Finalizar y Volver
    </Button>
  ) : cv.store_id || cv.order_id ? null : (
    <Button
      icon={<Download />}
      isBusy={save.isRunningFor('pdf') || pdf.isRunning}
      onClick={() => save.run('pdf').then(() => pdf.run())}
    >
      Descargar PDF
    </Button>
  )

  // The form and the preview are hidden rather than unmounted, so opened sections and the last
  // preview page survive a change of part. The style panel keeps no state and is mounted only when
  // shown.
  return (
    <div className="grid grid-cols-1 gap-3">
      <SignInOnTheSpot />
      <RecoveryOffer {...{ cv, draft }} />
      <div className="top-(--bar-top) z-10 lg:sticky lg:-mt-2 lg:rounded-card lg:border lg:border-line lg:bg-panel lg:px-3 lg:py-2">
        <ViewHeader
          title={cv.name || 'Mi CV'}
          note={progress || cv.template_name || ''}
          onBack={back}
          isLeaving={save.isRunningFor('back')}
        >
          {isWide && (
            <IconButton
              label="Personalizar estilo"
              icon={<Palette />}
              aria-pressed={pane === 'style'}
              onClick={() => setPane(pane === 'style' ? 'form' : 'style')}
            />
          )}
          <Button
            look="quiet"
            size={isWide ? 'normal' : 'small'}
            icon={isWide && <Save />}
            isBusy={save.isRunningFor('asked')}
            onClick={() => save.run('asked')}
          >
            Guardar
          </Button>
          {isWide && finish}
        </ViewHeader>
      </div>
      {!isWide && (
        <SegmentedChoice
          label="Vista"
          isLabelHidden
          options={PANES}
          value={pane}
          onChange={turnTo}
          className="sticky top-[calc(var(--bar-top)+0.25rem)] z-10 whitespace-nowrap"
        />
      )}
      <div className="items-start gap-4 lg:flex">
        <div hidden={!isShown('form')} className="min-w-0 flex-1">
          <CvEditorForm cvData={content.cv_data} onChange={draft.edit} />
        </div>
        {isShown('style') && (
          <div className={cx(BESIDE, 'lg:w-75')}>
            <CvStylePanel styleConfig={content.style_config} onChange={draft.restyle} />
          </div>
        )}
        <div
          hidden={!isShown('preview')}
          className={cx(BESIDE, pane === 'style' ? 'lg:w-1/3' : 'lg:w-5/12')}
        >
          <CvPreview content={content} isInView={isShown('preview')} />
        </div>
      </div>
      {!isWide && finish && <Docked at="middle">{finish}</Docked>}

      <UnsavedCv {...{ dialogs, draft }} />
    </div>
  )
}
