/*
 * Shows the searchable list of places or franchises and opens their editor. The search text lives
 * in the state of the list address; it selects the query, and it also goes to the editor so that
 * this can find the same cached list. A dialog pile holds which group is being edited, with no
 * item meaning a new one. Wording, facts and editor come from the page that uses it.
 */
import { useQuery } from '@tanstack/react-query'
import type { ComponentType } from 'react'
import { mediaUrl } from '@/core/links/media'
import { useListAddress } from '@/core/links/useListAddress'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import type { StoreGroup } from '@/market/records'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { SearchField } from '@/ui/fields/SearchField'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { useRowsInTurn } from '@/ui/lists/useRowsInTurn'
import type { MarketGroups as Groups } from '../queries'
import { SectionHead } from '../shared/SectionHead'
import type { EditedGroup } from './GroupEditor'
import { type GroupKind, groupsQuery } from './queries'

/** The lines about a group; empty ones are left out. */
type Facts = readonly (string | null | undefined | false)[]

/** A component of its own, so that opening a dialog doesn't draw hundreds of cards again. */
function GroupCards<Group extends StoreGroup>({
  label,
  groups,
  factsOf,
  onOpen,
}: {
  label: string
  groups: readonly Group[]
  /**
   * Each fact is also the React key of its line, so the facts of one group must differ from each
   * other.
   */
  factsOf: (group: Group) => Facts
  onOpen: (group: Group) => void
}) {
  return (
    <ul aria-label={label} className="grid gap-3 md:grid-cols-2 xl:grid-cols-3">
      {useRowsInTurn(groups).map((group) => (
        <li
          key={group.id}
          // Cards out of sight are laid out only when they come near.
          className="grid content-between gap-3 rounded-card border border-line bg-panel p-4 [contain-intrinsic-height:auto_12rem] [content-visibility:auto]"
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
          <Button look="quiet" size="small" onClick={() => onOpen(group)}>
            Configurar <span className="sr-only">{group.name}</span>
          </Button>
        </li>
      ))}
    </ul>
  )
}

/** The places or franchises of the market, with a search and a button to add one. */
export function MarketGroups<Kind extends GroupKind>({
  kind,
  title,
  newOne,
  failure,
  empty,
  factsOf,
  Editor,
}: {
  kind: Kind
  title: string
  /** The text of the button that adds one. */
  newOne: string
  failure: string
  empty: string
  /**
   * May return falsy entries for what a group lacks; the card then draws no line for them.
   */
  factsOf: (group: Groups[Kind]) => Facts
  /**
   * Receives the controls of the dialog, the group and the current search, and must accept the
   * group type that belongs to the kind.
   */
  Editor: ComponentType<EditedGroup<Kind>>
}) {
  // Uses the kind as its name, so that places and franchises are told apart.
  const { filter, filters } = useListAddress(kind, { filters: { search: '' } })
  // Each search text has its own cache entry, so returning to an earlier text can show its rows at
  // once.
  const groups = useQuery(groupsQuery(kind, filters.search))
  // The optional item separates the two uses of the one dialog: the button in the heading opens it
  // with an empty object, a card with its group.
  const dialogs = useDialogPile<{ edit: { item?: Groups[Kind] } }>()
  const { open } = dialogs
  // Passes the whole row, not just its id, so the editor can fill its fields without another
  // request. Both this function and the groups go to GroupCards as props, so a new function on a
  // render counts as a changed prop there.
  const openEditor = (item: Groups[Kind]) => open('edit', { item })
  return (
    <>
      <SectionHead title={title}>
        <Button onClick={() => open('edit', {})}>{newOne}</Button>
      </SectionHead>
      <SearchField
        label="Buscar por nombre o slug"
        className="mb-3 sm:max-w-md"
        // Each letter searches at once.
        pauseMs={0}
        {...filter('search')}
      />
      <Loaded read={groups} failure={failure}>
        {(all) =>
          all.length === 0 ? (
            <NoRows>{empty}</NoRows>
          ) : (
            <GroupCards label={title} groups={all} factsOf={factsOf} onOpen={openEditor} />
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="edit">
        {(control, { item }) => <Editor {...control} item={item} search={filters.search} />}
      </PiledDialog>
    </>
  )
}
