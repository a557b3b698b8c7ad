import type { ReactNode } from 'react'
import { mediaUrl } from '@/core/links/media'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import type { StoreGroup } from '@/market/records'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { SearchField } from '@/ui/fields/SearchField'
import { Loaded, NoRows, type Read } from '@/ui/lists/Loaded'
import { SectionHead } from '../shared/SectionHead'

/** The places or the franchises of the market: searched, opened and added to. */
export function MarketGroups<Group extends StoreGroup>({
  title,
  newOne,
  search,
  groups,
  failure,
  empty,
  factsOf,
  editor,
}: {
  title: string
  /** The button that adds one. */
  newOne: string
  search: { value: string; onChange: (value: string) => void }
  groups: Read<readonly Group[]>
  failure: string
  empty: string
  /** Each on a line of its own; an empty one is left out. */
  factsOf: (group: Group) => readonly (string | null | undefined | false)[]
  /** For a new one without an item. */
  editor: (control: DialogControl, item: Group | undefined) => ReactNode
}) {
  const dialogs = useDialogPile<{ edit: { item?: Group } }>()
  return (
    <>
      <SectionHead title={title}>
        <Button onClick={() => dialogs.open('edit', {})}>{newOne}</Button>
      </SectionHead>
      <SearchField
        label="Buscar por nombre o slug"
        className="mb-3 sm:max-w-md"
        // The back end hears of each letter.
        pauseMs={0}
        {...search}
      />
      <Loaded read={groups} failure={failure}>
        {(all) =>
          all.length === 0 ? (
            <NoRows>{empty}</NoRows>
          ) : (
            <ul aria-label={title} className="grid gap-3 md:grid-cols-2 xl:grid-cols-3">
              {all.map((group) => (
                <li
                  key={group.id}
                  className="grid content-between gap-3 rounded-card border border-line bg-panel p-4"
                >
                  <div className="flex gap-3">
                    <Avatar isSquare name={group.name ?? ''} src={mediaUrl(group.logo_url)} />
                    <div className="min-w-0 wrap-anywhere">
                      <h2 className="text-section">{group.name}</h2>
                      <p className="text-note text-soft">/{group.slug}</p>
                      <ul className="mt-2 text-note text-soft">
                        {factsOf(group).map((fact) => fact && <li key={fact}>{fact}</li>)}
                      </ul>
                    </div>
                  </div>
                  <Button
                    look="quiet"
                    size="small"
                    onClick={() => dialogs.open('edit', { item: group })}
                  >
                    Configurar <span className="sr-only">{group.name}</span>
                  </Button>
                </li>
              ))}
            </ul>
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="edit">
        {(control, { item }) => editor(control, item)}
      </PiledDialog>
    </>
  )
}
