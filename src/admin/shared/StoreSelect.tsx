import { type ComponentProps, Suspense, useState } from 'react'
import { atName, withAside } from '@/core/format'
import { lazyPart } from '@/core/screens/lazyPart'
import { searchIn } from '@/core/search'
import type { Store } from '@/store/records'
import { cx } from '@/ui/cx'
import { type Option, SelectField } from '@/ui/fields/SelectField'
import { useRowsInTurn } from '@/ui/lists/useRowsInTurn'

const SearchField = lazyPart(() => import('@/ui/fields/SearchField').then((m) => m.SearchField))

/** With more stores than this, there is a search. */
const MOST_AT_A_GLANCE = 20

const storeSearch = searchIn(({ name, slug }: Store) => [name, slug])

/** Chooses one of the platform's stores; a search narrows a long list. */
export function StoreSelect({
  stores,
  optionOf = ({ id, name, slug }) => ({ value: String(id), label: withAside(name, atName(slug)) }),
  className,
  ...field
}: Omit<ComponentProps<typeof SelectField<string>>, 'options' | 'hint'> & {
  stores: readonly Store[]
  optionOf?: (store: Store) => Option
}) {
  const [search, setSearch] = useState('')
  const drawn = useRowsInTurn(stores)
  const fits = storeSearch(search)
  // The chosen store stays in the list, whatever is searched for.
  const listed = drawn.filter((store) => fits(store) || optionOf(store).value === field.value)
  return (
    <div className={cx('grid content-start gap-2', className)}>
      <SelectField
        {...field}
        options={listed.map(optionOf)}
        hint={search && !stores.some(fits) && 'Ninguna tienda coincide con la búsqueda.'}
      />
      {/* Below the choice, so that a phone's keyboard doesn't cover it. */}
      {stores.length > MOST_AT_A_GLANCE && !field.disabled && (
        <Suspense>
          <SearchField label="Buscar tienda" value={search} onChange={setSearch} />
        </Suspense>
      )}
    </div>
  )
}
