/*
 * Shows how a plan looks while it is being edited, straight from the editor's draft, so unsaved
 * text appears at once. It changes nothing and falls back to a fixed wording where a field is
 * still empty. The editor's status replaces the note about local saving when there is one.
 */
import { Plane } from 'lucide-react'
import { formatDateTime } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { Photo } from '@/ui/Photo'
import type { PlanEditor } from './usePlanEditor'

export function PlanPreview({
  editor: { draft, status },
  productName,
}: {
  editor: PlanEditor
  /**
   * Heads the preview while the destination is empty; without either, a fixed title is used.
   */
  productName?: string
}) {
  // The keys are the captions, and their order here is the order on the screen. An empty draft
  // field is '' and not null, hence || for the fallbacks. The departure is already a Venezuelan
  // clock time in the draft and needs no conversion.
  const tiles = {
    Salida: draft.departure_at ? formatDateTime(draft.departure_at) : 'Por definir',
    Tipo: draft.transport_type || 'Turismo',
    Portada: draft.hero_image_url || 'Pendiente',
  }
  // The image's address passes through safeHref before it is loaded, because the preview shows
  // text that firstObjection may still refuse on saving.
  return (
    <Card className="grid grid-cols-1 gap-3">
      <div className="flex items-center gap-4">
        <Photo
          sources={[mediaUrl(safeHref(draft.hero_image_url))]}
          sign={<Plane className="size-8" />}
          className="size-20 shrink-0 rounded-field"
        />
        <div className="min-w-0">
          <p className="text-note font-semibold text-accent">Preview privada</p>
          <h3 className="text-title wrap-anywhere">
            {draft.destination || productName || 'Nuevo viaje premium'}
          </h3>
          <p className="text-note text-soft">
            {status || 'Los cambios se autoguardan localmente mientras editas'}
          </p>
        </div>
      </div>
      <div className="flex flex-wrap gap-2">
        <Badge tone={draft.is_public_visible ? 'good' : 'neutral'}>
          {draft.is_public_visible ? 'Publicable' : 'Borrador privado'}
        </Badge>
        <Badge tone="accent">Cupos {draft.total_capacity || 0}</Badge>
        {draft.promo_badge && <Badge tone="warning">{draft.promo_badge}</Badge>}
      </div>
      <dl className="grid grid-cols-[repeat(auto-fit,minmax(13ch,1fr))] gap-2">
        {Object.entries(tiles).map(([name, value]) => (
          <div key={name} className="rounded-field bg-raised px-3 py-2">
            <dt className="text-note text-soft">{name}</dt>
            <dd className="line-clamp-2 font-semibold wrap-anywhere">{value}</dd>
          </div>
        ))}
      </dl>
    </Card>
  )
}
