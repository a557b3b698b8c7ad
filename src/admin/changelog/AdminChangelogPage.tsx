/*
 * Holds which entry is being edited and joins the form, its saving and the history list around it.
 * Choosing an entry in the history fills the form with it; null stands for a new one. The entry
 * under edit is kept beside the form's own draft, so that unsaved work can be taken up again with
 * the entry it belongs to.
 */
import { useState } from 'react'
import { asId, wireRecord } from '@/core/kept'
import { useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { ChangelogEntry } from '@/public_site/records'
import { agreesToDropWork } from '@/ui/overlays/unsavedWork'
import { SectionHead } from '../shared/SectionHead'
import { labelIn, useStoredForm } from '../shared/useStoredForm'
import { useStoredRow } from '../shared/useStoredRow'
import { EntryForm } from './EntryForm'
import { EntryHistory } from './EntryHistory'
import { CATEGORIES, payloadOf, valuesOf } from './entryValues'
import { changelogQuery } from './queries'
import { useEntrySaving } from './useEntrySaving'

/** The name under which the stored entry that is being edited is kept. */
const EDITED = 'changelog-edited'

/** Writes the entries of the public changelog. */
export function AdminChangelogPage() {
  const before = useWorkFromBefore(EDITED, wireRecord<ChangelogEntry>({ id: asId }))
  const [edited, setEdited] = useState(before ?? null)
  const [isPreview, setIsPreview] = useState(false)
  // Uses the entry as chosen where the list supplies no row for it.
  const inList = useStoredRow(changelogQuery, edited ?? undefined, (row) => valuesOf(row ?? edited))
  const save = useEntrySaving({
    isChange: edited !== null,
    // Wrapped in a function because `form` is declared further down and itself needs `save`;
    // reading it here directly would throw.
    refuseIfChanged: (): Promise<void> => form.refuseIfChanged(),
    onSuccess: () => {
      form.reset()
      setEdited(null)
    },
  })
  const form = useStoredForm({
    ...inList,
    says: {
      category: labelIn(CATEGORIES),
      is_published: (isIt) => (isIt ? 'Publicado' : 'Borrador'),
    },
    keptAs: 'changelog',
    // A null id marks a new entry.
    send: (values) => save.run({ id: edited?.id ?? null, entry: payloadOf(values) }),
  })
  // Kept only while there are changes; an entry merely opened is not.
  useKeptWork(EDITED, form.isChanged ? edited : null)
  const open = (entry: ChangelogEntry | null) => {
    form.reset()
    setEdited(entry)
    setIsPreview(false)
  }

  return (
    <>
      <SectionHead title="Changelog del sistema" />
      <div className="grid items-start gap-6 lg:grid-cols-2">
        <EntryForm
          {...{ form, save, isPreview, setIsPreview }}
          isStored={edited !== null}
          onCancel={() => open(null)}
        />
        <EntryHistory
          isClosed={save.isClosed}
          onEdit={(entry) => {
            // `open` resets the form, so unsaved changes need consent first. Declining leaves form
            // and scroll position as they are.
            if (form.isChanged && !agreesToDropWork()) return
            open(entry)
            window.scrollTo({ top: 0, behavior: 'smooth' })
          }}
        />
      </div>
    </>
  )
}
