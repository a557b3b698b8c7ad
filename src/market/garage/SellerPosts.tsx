/*
 * Lists a seller's posts and lets the seller create, edit and delete them. `dialogs.close` is
 * handed to `usePostWrites`, which calls it only after a successful create or edit, so a failed
 * write doesn't close the dialog. Deleting has no dialog in the pile, just the browser's own
 * question.
 */
import { Plus, Tag } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import type { GarageSaleProduct } from '../garageRecords'
import { GarageSalePostCard } from './GarageSalePostCard'
import { payloadOf } from './postDraft'
import { usePostWrites } from './usePostWrites'

const GarageSaleProductModal = lazyPart(() =>
  import('./GarageSaleProductModal').then((m) => m.GarageSaleProductModal),
)

/**
 * The keys are the names of the dialogs, the values what each is opened with: nothing filled in
 * for a new post, the whole record for an edit. `usePostWrites` closes them by the same names.
 */
interface PostDialogs {
  create: Partial<GarageSaleProduct>
  edit: GarageSaleProduct
}

const questionBefore = ({ name }: GarageSaleProduct) =>
  `¿Seguro que deseas eliminar esta publicación? Esta acción no se puede deshacer.\n${name}`

export function SellerPosts({ posts }: { posts: GarageSaleProduct[] }) {
  const dialogs = useDialogPile<PostDialogs>()
  const { create, edit, remove } = usePostWrites(dialogs.close)
  // Set while it is unknown whether a new post arrived. It is shown in one place at a time: inside
  // the create dialog if that is open, otherwise above the list.
  const doubt = create.open && (
    <OpenOutcome of={create}>
      {({ name }) => `Estamos comprobando si «${name}» ya se publicó.`}
    </OpenOutcome>
  )
  // Shared by both buttons that begin a post. They are off while the last attempt is in doubt, as
  // another one could publish the same thing twice.
  const startsPost = { disabled: Boolean(doubt), onClick: () => dialogs.open('create', {}) }

  // A create sends the full draft, but an edit passes the opened post and just the changed fields,
  // which `usePostWrites` lays over a fresh read. While one delete runs, `canDelete` is false for
  // every card.
  return (
    <Section
      title="Mis Productos y Servicios"
      action={
        <Button size="small" icon={<Plus />} className="shrink-0" {...startsPost}>
          Nueva Publicación
        </Button>
      }
    >
      {!dialogs.isOpen('create') && doubt}
      {posts.length === 0 ? (
        <Card>
          <EmptyState
            icon={<Tag />}
            title="No tienes publicaciones activas en este momento."
            action={<Button {...startsPost}>Crear mi primera publicación</Button>}
          />
        </Card>
      ) : (
        <ul aria-label="Mis publicaciones" className="grid gap-3 md:grid-cols-2 xl:grid-cols-3">
          {posts.map((post) => (
            <GarageSalePostCard
              key={post.id}
              post={post}
              canDelete={!remove.isRunning}
              onEdit={() => dialogs.open('edit', post)}
              onDelete={() => window.confirm(questionBefore(post)) && void remove.run(post.id)}
            />
          ))}
        </ul>
      )}
      <PiledDialog of={dialogs} name="create">
        {(control, blank) => (
          <GarageSaleProductModal
            {...control}
            mode="create"
            product={blank}
            doubt={doubt}
            onSave={(draft) => create.run(payloadOf(draft))}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(control, product) => (
          <GarageSaleProductModal
            {...control}
            mode="edit"
            product={product}
            onSave={(_, changes) => edit.run({ opened: product, changes })}
          />
        )}
      </PiledDialog>
    </Section>
  )
}
