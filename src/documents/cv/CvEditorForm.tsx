/*
 * Shows the questions of a CV as folding sections: personal data, profile, the lists and the
 * custom sections. It keeps no CV text itself. Every field takes its value from `cvData` and
 * reports a change as a function from the old data to the new, which `onChange` applies to the
 * newest content. Edits that follow each other quickly, or a photo that takes a while to read,
 * therefore don't overwrite one another. Local state covers only what is open and whether a title
 * is being typed.
 */
import { Camera, ChevronDown, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { readPhoto } from '@/core/files/photos'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { FilePicker } from '@/ui/fields/FilePicker'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import {
  CV_SECTION_TITLES,
  type CvData,
  type CvPersonal,
  type CvSectionId,
  type CvSectionSetting,
} from '../cvRecords'
import { Boxes } from './Boxes'
import { Entries } from './Entries'
import { type EditCv, PERSONAL_BOXES, TITLE_EXAMPLES } from './questions'

/** Sharp at the size of a passport photo, and small: it is sent with every autosave and preview. */
const PHOTO = { maxSide: 480, isAlwaysRedrawn: true }

/**
 * The order of the sections in the form. Each id is used both as a key of the CV data and as a key
 * of `sections`, so it has to exist in both.
 */
const LISTS = ['experience', 'education', 'skills', 'languages', 'references'] as const

export const CvEditorForm = ({ cvData, onChange }: { cvData: CvData; onChange: EditCv }) => (
  <div className="@container grid grid-cols-1 gap-3">
    <Fold title="Datos Personales" startsOpen>
      <Personal personal={cvData.personal} onChange={onChange} />
    </Fold>
    <CvSection id="profile" setting={cvData.sections?.profile} onChange={onChange}>
      <TextArea
        label="Resumen profesional"
        rows={4}
        placeholder="Breve descripción de tu perfil y objetivos..."
        value={cvData.profile ?? ''}
        onChange={(profile) => onChange((data) => ({ ...data, profile }))}
      />
    </CvSection>
    {LISTS.map((id) => (
      <CvSection key={id} id={id} setting={cvData.sections?.[id]} onChange={onChange}>
        <Entries id={id} entries={cvData[id]} onChange={onChange} />
      </CvSection>
    ))}
    <Fold title="Secciones Personalizadas">
      <p className="text-note text-soft">
        Agrega secciones adicionales con título y contenido personalizado (ej: Certificaciones,
        Proyectos, Logros, etc.)
      </p>
      <Entries id="customSections" entries={cvData.customSections} onChange={onChange} />
    </Fold>
  </div>
)

function Fold({
  title,
  startsOpen = false,
  isOffThePage = false,
  children,
}: {
  title: string
  startsOpen?: boolean
  isOffThePage?: boolean
  children: ReactNode
}) {
  // A closed fold unmounts its children. The text is kept outside them, but any state of their own
  // is lost on closing.
  const [isOpen, setIsOpen] = useState(startsOpen)
  return (
    <Card role="group" aria-label={title} className="p-0!">
      <h2>
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
          className="flex min-h-14 w-full items-center gap-3 rounded-card px-4 py-2 text-left"
        >
          <span
            className={cx(
              'min-w-0 flex-1 text-section wrap-anywhere',
              isOffThePage && 'text-faint',
            )}
          >
            {title}{' '}
            {isOffThePage && <span className="text-note font-normal">(oculta en el CV)</span>}
          </span>
          <ChevronDown className={cx('size-5 shrink-0 text-faint', isOpen && 'rotate-180')} />
        </button>
      </h2>
      {isOpen && <div className="grid grid-cols-1 gap-3 px-4 pb-4">{children}</div>}
    </Card>
  )
}

/** A section of the CV, which can be renamed or hidden. */
function CvSection({
  id,
  setting,
  onChange,
  children,
}: {
  id: CvSectionId
  setting: CvSectionSetting | undefined
  onChange: EditCv
  children: ReactNode
}) {
  // An emptied title is replaced by the usual one only when the field is left: a new one may
  // follow.
  const [isTyping, setIsTyping] = useState(false)
  // An empty title counts as none, so `||` is needed here: `??` would leave the heading blank.
  const title = setting?.title || CV_SECTION_TITLES[id]
  // A section without a setting is shown. Only an explicit false hides it.
  const isEnabled = setting?.enabled !== false
  // Merges one part into the setting and keeps the rest. With { title: 'Logros' } stored, `set({
  // enabled: false })` gives { title: 'Logros', enabled: false }. The other sections are copied as
  // they are.
  const set = (part: CvSectionSetting) =>
    onChange((data) => ({
      ...data,
      sections: { ...data.sections, [id]: { ...data.sections?.[id], ...part } },
    }))
  return (
    <Fold title={title} startsOpen={id === 'profile'} isOffThePage={!isEnabled}>
      <div className="grid items-end gap-x-4 @md:grid-cols-[1fr_auto]">
        <TextField
          label="Título de la sección"
          placeholder={TITLE_EXAMPLES[id]}
          value={isTyping ? (setting?.title ?? '') : title}
          onChange={(text) => {
            // Without this, deleting the last letter would put the usual title back at once, and
            // the next key would be added to it. While typing, the field shows the stored text,
            // even when it is empty.
            setIsTyping(true)
            set({ title: text })
          }}
          onBlur={() => setIsTyping(false)}
        />
        <Checkbox
          label="Mostrar en el CV"
          checked={isEnabled}
          onChange={(enabled) => set({ enabled })}
        />
      </div>
      {children}
    </Fold>
  )
}

function Personal({ personal, onChange }: { personal: CvPersonal | undefined; onChange: EditCv }) {
  // Null empties a field but keeps its key, which is how the photo is removed.
  const set = (key: string, value: string | null) =>
    onChange((data) => ({ ...data, personal: { ...data.personal, [key]: value } }))
  // Expects at least one file and uses the first. An unreadable photo comes back as `error` rather
  // than as a photo, and the personal data then stays as it was. The photo is stored as text
  // inside the CV data, so it travels with the other answers.
  const pick = async ([file]: File[]) => {
    const photo = await readPhoto(file!, PHOTO)
    if (photo.error) toast.error(photo.error)
    else set('photo', photo.base64)
  }
  return (
    <>
      <div className="flex h-28 items-center gap-2">
        {personal?.photo ? (
          <>
            <img src={personal.photo} alt="Foto" className="h-24 w-20 rounded-field object-cover" />
            <IconButton label="Quitar foto" icon={<X />} onClick={() => set('photo', null)} />
          </>
        ) : (
          <div className="w-24">
            <FilePicker
              label="Foto"
              accept="image/*"
              preview={<Camera className="size-6 text-faint" />}
              onPick={(files) => void pick(files)}
            />
          </div>
        )}
      </div>
      <div className="grid grid-cols-2 gap-3">
        <Boxes boxes={PERSONAL_BOXES} texts={personal} onType={set} />
      </div>
    </>
  )
}
