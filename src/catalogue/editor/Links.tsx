/*
 * Edits the product's extra links as rows of title and URL, with each change writing a new array
 * to the form's links field. A row is known only by its place, which serves as its key, picks the
 * link to change and finds its error under a name such as links.0.
 */
import { Plus, Trash2 } from 'lucide-react'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import type { ProductLink } from '../records'
import { FieldFrame } from './parts'
import type { ProductFormState } from './productDraft'

export function Links({ form }: { form: ProductFormState }) {
  const { value: links, onChange } = form.field('links')
  // Merges over the link as it stands, so typing a URL keeps the title. The place comes from
  // mapping the same array, which is what makes the "!" hold; with() would throw a RangeError for
  // a place outside it.
  const change = (place: number, changes: Partial<ProductLink>) =>
    onChange(links.with(place, { ...links[place]!, ...changes }))
  return (
    <FieldFrame
      title="Links adicionales (internos o externos)"
      action={
        <IconButton
          label="Agregar link"
          icon={<Plus />}
          onClick={() => onChange([...links, { title: '', url: '' }])}
        />
      }
    >
      {links.length === 0 && <p className="text-note text-faint">No hay links agregados</p>}
      {links.map((link, place) => (
        <div key={place} className="grid grid-cols-[1fr_auto] items-center gap-2 pb-1">
          <TextField
            label={`Título del link ${place + 1}`}
            isLabelHidden
            placeholder="Título (ej: Ver manual)"
            value={link.title}
            onChange={(title) => change(place, { title })}
          />
          <IconButton
            isPlain
            value={links.length}
            label={`Eliminar link ${place + 1}`}
            icon={<Trash2 />}
            className="row-span-2"
            onClick={() => onChange(links.toSpliced(place, 1))}
          />
          <TextField
            label={`URL del link ${place + 1}`}
            isLabelHidden
            inputMode="url"
            placeholder="URL (ej: https://... o /ruta)"
            value={link.url}
            error={form.errorOf(`links.${place}`)}
            onChange={(url) => change(place, { url })}
          />
        </div>
      ))}
    </FieldFrame>
  )
}
