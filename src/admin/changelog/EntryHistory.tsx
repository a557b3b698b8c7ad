/*
 * Lists the stored changelog entries for administrators, each with its state, its sanitised
 * content and a button that hands it to the edit form. The rows come from the shared
 * changelogQuery, and this component changes nothing itself: a click passes the whole row to
 * onEdit, and the parent decides what opens. While isClosed is true every edit button is disabled,
 * so a running save can't have its form swapped for another entry. Each content box scrolls on its
 * own and takes keyboard focus, which lets long entries be read without a mouse.
 */
import { useQuery } from '@tanstack/react-query'
import { Pencil } from 'lucide-react'
import { formatDateTime } from '@/core/format'
import { CleanHtml } from '@/core/screens/CleanHtml'
import type { ChangelogEntry } from '@/public_site/records'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { LoadedList } from '@/ui/lists/Loaded'
import { changelogQuery } from './queries'

/** All entries, as readers see them. */
export function EntryHistory({
  isClosed,
  onEdit,
}: {
  /** Whether the form is busy saving, so that no other entry can be opened. */
  isClosed: boolean
  /**
   * Receives the row as the list last read it, whether draft or published, with its nullable
   * fields unchanged; valuesOf turns those into form values.
   */
  onEdit: (entry: ChangelogEntry) => void
}) {
  // Uses the same query key that useEntrySaving lists in its refreshes, so both must keep taking
  // it from changelogQuery.
  const entries = useQuery(changelogQuery)
  // isPending holds only while there is no data yet, so a later re-read with the list on screen
  // doesn't bring "Cargando..." back.
  return (
    <Section
      title="Historial de changelog"
      action={entries.isPending && <span className="text-note text-soft">Cargando...</span>}
    >
      <div className="grid min-w-0 gap-3 lg:max-h-[calc(100dvh-14rem)] lg:overflow-y-auto">
        <LoadedList
          label="Entradas"
          read={entries}
          failure="Error al cargar changelog."
          empty="Aún no hay entradas de changelog."
        >
          {(entry) => (
            <li key={entry.id} className="grid grid-cols-1 gap-2 p-4">
              <div className="flex items-start justify-between gap-3">
                <h3 className="min-w-0 font-semibold wrap-anywhere">{entry.title}</h3>
                <Button
                  look="quiet"
                  size="small"
                  icon={<Pencil />}
                  disabled={isClosed}
                  onClick={() => onEdit(entry)}
                >
                  Editar<span className="sr-only"> «{entry.title}»</span>
                </Button>
              </div>
              <p className="flex flex-wrap items-center gap-1.5 text-note text-faint">
                {entry.is_published ? (
                  <Badge tone="good">Publicado</Badge>
                ) : (
                  <Badge tone="warning">Borrador</Badge>
                )}
                {entry.category && <Badge>{entry.category}</Badge>}
                {entry.version && <Badge>v{entry.version}</Badge>}
                {formatDateTime(entry.created_at)}
              </p>
              <div
                role="group"
                aria-label={`Contenido de «${entry.title ?? ''}»`}
                // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
                tabIndex={0}
                className="max-h-48 overflow-y-auto"
              >
                <CleanHtml html={entry.content_html} />
              </div>
            </li>
          )}
        </LoadedList>
      </div>
    </Section>
  )
}
