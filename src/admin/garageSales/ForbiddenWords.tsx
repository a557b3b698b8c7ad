/*
 * Shows the list of forbidden words for reading only. The add button is permanently disabled, and
 * the text beside it gives the reason; the table reads forbiddenWordsQuery and has no actions.
 */
import { useQuery } from '@tanstack/react-query'
import { useId } from 'react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import type { ForbiddenWord } from '../offerRecords'
import { forbiddenWordsQuery } from './queries'

const COLUMNS: Column<ForbiddenWord>[] = [
  { title: 'Palabra', cell: ({ word }) => word },
  { title: 'ID', cell: ({ id }) => id },
  {
    title: 'Categoría',
    isMain: true,
    // The || covers an empty category as well as a missing one, so both show 'general'.
    cell: ({ category }) => <Badge>{category || 'general'}</Badge>,
  },
]

/** The words by which a post has to wait for a decision. */
export function ForbiddenWords() {
  // Links the disabled button to its explanation through aria-describedby, with an id that stays
  // unique on the page.
  const hint = useId()
  return (
    <div className="grid gap-4">
      <div className="flex flex-wrap items-center gap-3">
        <Button disabled aria-describedby={hint}>
          Agregar Palabra
        </Button>
        <p id={hint} className="text-note text-soft">
          La plataforma mantiene esta lista.
        </p>
      </div>
      <DataTable
        label="Palabras Prohibidas"
        read={useQuery(forbiddenWordsQuery)}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        failure="Error cargando datos"
        empty="No hay palabras prohibidas registradas"
      />
    </div>
  )
}
