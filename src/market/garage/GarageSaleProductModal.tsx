/*
 * Edits one garage sale post, new or existing, in a dialog that keeps unfinished work. Texts and
 * photos are kept separately: the form hook keeps the texts, while the photos of a new post are
 * read back before the form is set up and stored again from its values. Sending is blocked while
 * photos are still being read and while an earlier save is in doubt. The parent does the saving
 * through `onSave`.
 */
import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useTransition } from 'react'
import { like } from '@/core/kept'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { ClosableFields, Form } from '@/core/writes/Form'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { type Option, SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { hasFailed } from '@/ui/lists/Loaded'
import { Dialog, DialogActions, DialogColumns } from '@/ui/overlays/Dialog'
import type { GarageSaleEditorMode, GarageSaleProduct, PostType } from '../garageRecords'
import { checkDraft, draftOf, type PostDraft } from './postDraft'
import { PostPhotos } from './PostPhotos'
import { garageQueries } from './queries'
import { NEW_PHOTOS, NEW_POST } from './usePostWrites'

const TITLES = { create: 'Nueva Publicación', edit: 'Editar Publicación' }
const TYPES: Option<PostType>[] = [
  { value: 'product', label: 'Producto (físico)' },
  { value: 'service', label: 'Servicio' },
]

/**
 * Photos aren't in this list: they are large and kept apart, so that the texts stay even if there
 * is no room for them.
 */
const TEXTS = ['title', 'type', 'description', 'price', 'stock', 'community'] as const

/** The form for one garage sale post. */
export function GarageSaleProductModal({
  mode,
  product,
  onSave,
  doubt,
  isOpen,
  onClose,
}: DialogControl & {
  mode: GarageSaleEditorMode
  /**
   * May be partial, as a new post has little or nothing to start from. In edit mode it needs its
   * `id`, which names the kept draft.
   */
  product: Partial<GarageSaleProduct>
  /** Resolves to whether it was saved. */
  onSave: (draft: PostDraft, changes: Partial<PostDraft>) => Promise<boolean>
  /** Says that the last save may have gone through. While it is shown, nothing else is sent. */
  doubt?: ReactNode
}) {
  // `PostPhotos` wraps its reading of files in this transition. As `isReading` holds the form
  // back, a post can't be sent without a photo that is still being read.
  const [isReading, whileReading] = useTransition()
  // The photos so far are kept: a cheap phone drops the page while its camera takes the next one.
  const photosName = mode === 'create' ? NEW_PHOTOS : null
  // Has to come before the form, which takes these photos as already typed. When editing, the name
  // is null, as only a new post's photos are kept.
  const taken = useWorkFromBefore(
    photosName,
    like<Pick<PostDraft, 'photos' | 'mainPhoto'>>({ photos: [], mainPhoto: '' }),
  )
  // Each edited post has its own draft: a product with id 12 is kept under `NEW_POST` followed by
  // `:12`, so its texts never turn up in a new post or in another one. Drafts of edits are also
  // given a limit of one hour, because the post they started from may change meanwhile.
  const form = useKeptForm({
    keptAs: mode === 'create' ? NEW_POST : `${NEW_POST}:${product.id}`,
    lastsMs: mode === 'create' ? undefined : AN_HOUR_MS,
    isOpen,
    keepsOnly: TEXTS,
    initial: draftOf(product),
    typed: taken,
    check: checkDraft,
    send: onSave,
    isReady: !isReading && !doubt,
  })
  const { photos: held, mainPhoto } = form.values
  // Passes null while the dialog is closed or has no photos, so an empty set is never stored as
  // work.
  useKeptWork(photosName, isOpen && held.length > 0 ? { photos: held, mainPhoto } : null)
  // Each change makes the first photo the main one. Removing `a` from `a, b` sets `b`, and
  // removing the last photo sets an empty string, so the main photo never points at one that is
  // gone.
  const photos = (
    <PostPhotos
      {...{ isReading, whileReading }}
      photos={form.values.photos}
      onChange={(next) => form.set({ photos: next, mainPhoto: next[0] ?? '' })}
    />
  )

  // A doubt closes the fields but leaves the cancel button working; only sending disables that.
  // The submit button stands outside `Form`, so it gets its behaviour from `form.submitButton`.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={TITLES[mode]}
      note={mode === 'edit' && form.isRestored && UNSAVED}
      width="columns"
      ignoresBackdrop
      isBusy={form.isSending}
    >
      <ClosableFields isClosed={form.isSending || Boolean(doubt)}>
        <DialogColumns aside={photos}>
          <Form form={form}>
            <TextField
              label="Título de la publicación"
              placeholder="Ej: Bicicleta Montañera Usada"
              required
              {...form.field('title')}
            />
            <MoneyField
              label="Precio (USD)"
              sign="$"
              placeholder="0.00"
              required
              {...form.field('price')}
            />
            <div className="grid grid-cols-[3fr_2fr] items-start gap-3 *:only:col-span-2">
              <SelectField label="Tipo" options={TYPES} {...form.field('type')} />
              {form.values.type === 'product' && (
                <TextField
                  label="Stock Disponible"
                  hint="0 si ya lo vendiste o apartaste"
                  inputMode="numeric"
                  {...form.field('stock')}
                />
              )}
            </div>
            <CommunityChoice {...form.field('community')} />
            <TextArea
              label="Descripción detallada"
              placeholder="Describe el estado de tu producto, detalles importantes..."
              {...form.field('description')}
            />
          </Form>
        </DialogColumns>
      </ClosableFields>
      <DialogActions>
        {doubt && <div className="max-w-none! basis-full! px-0!">{doubt}</div>}
        <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onClose)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>{form.isSending ? 'Guardando...' : 'Publicar'}</Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * Select fields work with strings, while an id keeps the type it came with. An id of 7 is offered
 * as `'7'`, and on choosing it the community is looked up again to hand back 7. A choice that
 * matches no community gives null.
 */
function CommunityChoice({
  value,
  onChange,
}: {
  value: WireId | null
  onChange: (id: WireId | null) => void
}) {
  const read = useQuery(garageQueries.communities())
  // A failed read doesn't count as loading. The field is then enabled without options, and its
  // hint says that a post can do without a locality.
  const isLoading = !read.data && !hasFailed(read)
  return (
    <SelectField
      label="📍 Ubicación / Localidad"
      placeholder={isLoading ? 'Cargando localidades...' : '-- Selecciona una localidad --'}
      hint={hasFailed(read) && 'No pudimos cargar las localidades. Puedes publicar sin una.'}
      disabled={isLoading}
      options={read.data?.map(({ id, name }) => ({ value: String(id), label: name })) ?? []}
      value={String(value ?? '')}
      onChange={(chosen) => onChange(read.data?.find(({ id }) => sameId(id, chosen))?.id ?? null)}
    />
  )
}
