/*
 * Shows a loaded list in four states of its read, and a list whose rows can be reordered.
 */
import { useState } from 'react'
import { Section } from '@/ui/Card'
import { ListRow } from '@/ui/lists/List'
import { atHand, LoadedList, type Read } from '@/ui/lists/Loaded'
import { SortableList } from '@/ui/lists/SortableList'
import { toast } from '@/ui/overlays/toast'

/**
 * Stands above the reads because they take it while the module loads. It shows a toast and reads
 * nothing.
 */
const refetch = () => toast('Leyendo de nuevo')
/**
 * The states differ in two fields. An error without data is a failed read; an error with data is
 * an outdated one, which still has rows to show.
 */
const READS: Record<string, Read<string[]>> = {
  loading: { data: undefined, isError: false, refetch },
  failed: { data: undefined, isError: true, refetch },
  none: atHand([]),
  outdated: { data: ['Panes', 'Dulces'], isError: true, refetch },
}

export function Lists() {
  // The names are their own keys, so they have to be unique. A new order lives here until the
  // screen is left.
  const [categories, setCategories] = useState(['Panes', 'Dulces', 'Bebidas', 'Desayunos'])
  return (
    <Section title="Listas">
      <div className="grid items-start gap-3 sm:grid-cols-2">
        {Object.entries(READS).map(([state, read]) => (
          <div key={state} className="grid gap-2">
            <LoadedList
              label="Categorías"
              read={read}
              failure="No pudimos leer las categorías"
              empty="Aún no hay categorías."
            >
              {(name) => <ListRow key={name} title={name} />}
            </LoadedList>
          </div>
        ))}
      </div>
      <SortableList
        label="Orden del menú"
        rows={categories}
        keyOf={(name) => name}
        nameOf={(name) => name}
        onChange={setCategories}
      >
        {(name) => <span className="font-semibold">{name}</span>}
      </SortableList>
    </Section>
  )
}
