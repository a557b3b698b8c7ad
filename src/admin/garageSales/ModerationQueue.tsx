/*
 * Shows the posts that wait for moderation and lets an administrator approve or reject each one.
 * Every row has its own Decision, whose two actions share one name, refresh list and way of
 * finding out what happened, and differ in what they send and check. Approval first compares the
 * post with a newly read queue, so that nobody publishes a text, price or picture they haven't
 * seen. Both actions refresh the queue afterwards.
 */
import { useQuery } from '@tanstack/react-query'
import { formatUsd } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { Badge } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { Photo } from '@/ui/Photo'
import type { QueuedPost } from '../offerRecords'
import { ActionButton } from '../shared/ActionButton'
import { UNTOLD, unlessUntold } from '../shared/untold'
import { useAction } from '../shared/useAction'
import { moderationQueue } from './queries'

/**
 * Puts the main picture first and drops repeats and empty addresses: 'a' with ['a', 'b'] gives
 * ['a', 'b']. Pictures uses the addresses as React keys, so they must stay unique.
 */
const picturesOf = ({ image_url, image_urls }: QueuedPost) =>
  [...new Set([image_url, ...(image_urls ?? [])])].filter((address): address is string =>
    Boolean(address),
  )

/** The parts of a post that a decision is about, as one text to compare. */
const seenOf = (post: QueuedPost) =>
  JSON.stringify([post.name, post.description, toNumber(post.price_usdt), picturesOf(post)])

function Decision({ of: post }: { of: QueuedPost }) {
  const { id, name } = post
  // Both actions carry the same name in "on", built from the post's id, since they decide about
  // the same post.
  const decision = {
    on: `garage-post:${id}`,
    refreshes: [moderationQueue.queryKey] as const,
    // A post still in the queue gives null, as nothing shows that the decision arrived. A post
    // that is gone gives UNTOLD rather than a plain success, because its absence doesn't tell
    // whether it was approved or rejected.
    find: async () =>
      (await readNow(moderationQueue)).some((one) => sameId(one.id, id)) ? null : UNTOLD,
    failure: 'Error al moderar',
  }
  // Returns the function that sends, so the request goes out only when the action calls it.
  const decide = (action: 'approve' | 'reject') => () =>
    http.post<unknown>(apiPath`/api/admin/garage-sales/moderate/${id}`, { action })
  const approve = useAction({
    ...decision,
    does: 'approve',
    // The seller may have changed the post since the queue was read.
    before: async () => {
      // Searches by id, as the post may have moved in the list. If it is no longer there, the
      // comparison is skipped and the request still goes out; a differing post throws before
      // anything is sent.
      const now = (await readNow(moderationQueue)).find((one) => sameId(one.id, id))
      if (now && seenOf(now) !== seenOf(post)) {
        throw new Error('El vendedor cambió esta publicación: revísala y decide otra vez')
      }
      return null
    },
    send: decide('approve'),
    success: unlessUntold(`«${name}»`, 'Aprobado exitosamente'),
  })
  // Has no "before" step: a rejection goes out even if the seller has edited the post since, as it
  // puts nothing on show.
  const reject = useAction({
    ...decision,
    does: 'reject',
    send: decide('reject'),
    success: unlessUntold(`«${name}»`, 'Rechazado'),
  })
  return (
    <div className="inline-flex gap-2">
      <ActionButton of={reject} whom={`«${name}»`} look="danger" size="small">
        Rechazar
      </ActionButton>
      <ActionButton of={approve} whom={`«${name}»`} look="quiet" size="small">
        Aprobar
      </ActionButton>
    </div>
  )
}

/** A post's pictures. Each opens in full size. */
const Pictures = ({ of: post }: { of: QueuedPost }) => (
  <span className="grid shrink-0 gap-1.5">
    {picturesOf(post).map((address, index) => (
      <a
        key={address}
        href={safeHref(mediaUrl(address))}
        target="_blank"
        rel="noopener noreferrer"
        aria-label={`Foto ${index + 1} de «${post.name ?? ''}»`}
      >
        <Photo sources={[mediaUrl(address)]} className="size-16 rounded-field" />
      </a>
    ))}
  </span>
)

const COLUMNS: Column<QueuedPost>[] = [
  {
    title: 'Producto',
    cell: (post) => (
      <span className="flex items-start gap-3">
        {picturesOf(post).length > 0 && <Pictures of={post} />}
        <span className="min-w-0 flex-1 wrap-anywhere">
          {post.name}
          <span className="block">{formatUsd(post.price_usdt)}</span>
          {post.description && (
            <span className="block text-note font-normal text-soft">{post.description}</span>
          )}
        </span>
      </span>
    ),
  },
  {
    title: 'ID',
    // Shows the first eight characters and keeps the full id in the title; 1234567890 appears as
    // 12345678. String() comes first because slice needs a text.
    cell: ({ id }) => (
      <span title={String(id)} className="text-note text-faint">
        {String(id).slice(0, 8)}
      </span>
    ),
  },
  { title: 'Tienda/Emprendedor', cell: ({ store_name }) => store_name },
  {
    title: 'Estado',
    cell: ({ moderation_status }) => <Badge tone="warning">{moderation_status}</Badge>,
  },
  { title: 'Acciones', cell: (post) => <Decision of={post} /> },
]

/** Posts that stay hidden until an administrator approves them. */
export const ModerationQueue = () => (
  <DataTable
    label="Cola de Moderación"
    read={useQuery(moderationQueue)}
    columns={COLUMNS}
    keyOf={({ id }) => id}
    failure="Error cargando datos"
    empty="No hay pendientes en la cola"
  />
)
