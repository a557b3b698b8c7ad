/*
 * Shows the CV templates as a grid of cards that chips can filter, with a larger look at one
 * template in a dialog. The filter is local state and the visible cards are computed from it at
 * each render, so a new list of templates needs no syncing. Card and dialog report a choice
 * through the same onSelect, with the template's id; what happens next is up to the caller.
 */
import { Check, Eye, FileText } from 'lucide-react'
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { positive } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { ChipRow } from '@/ui/ChipRow'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { Photo } from '@/ui/Photo'
import type { CvTemplate } from '../cvRecords'
import { bareKeyword } from '../templates/drafts'

/**
 * Each value is compared exactly with what filtersOf returns. A template whose style and category
 * are both none of these words is found only under "Todas" and under "Gratis" or "Premium".
 */
const FILTERS = [
  { value: 'all', label: 'Todas' },
  { value: 'free', label: 'Gratis' },
  { value: 'premium', label: 'Premium' },
  { value: 'modern', label: 'Modernas' },
  { value: 'classic', label: 'Clásicas' },
  { value: 'creative', label: 'Creativas' },
]

/**
 * Only is_premium decides between "free" and "premium"; those words are dropped from style and
 * category, where they could contradict it. For example, is_premium false, style "modern" and
 * category "premium" give all, free, modern. A missing is_premium counts as free, and a missing
 * style or category matches no chip.
 */
const filtersOf = ({ is_premium, style, category }: CvTemplate) => [
  'all',
  is_premium ? 'premium' : 'free',
  ...[style, category].filter((kind) => kind !== 'free' && kind !== 'premium'),
]

export function CvTemplateGallery({
  templates,
  onSelect,
}: {
  templates: readonly CvTemplate[]
  onSelect: (id: WireId) => void
}) {
  const [filter, setFilter] = useState('all')
  // The pile is given the whole template, so the dialog needs no lookup by id.
  const dialogs = useDialogPile<{ look: CvTemplate }>()
  // An empty list of templates and a category without matches both end in the same empty state.
  const shown = templates.filter((template) => filtersOf(template).includes(filter))
  return (
    <div className="grid grid-cols-1 gap-4">
      <ChipRow label="Tipo de plantilla" options={FILTERS} value={filter} onChange={setFilter} />
      {shown.length === 0 ? (
        <EmptyState icon={<FileText />} title="No hay plantillas en esta categoría" />
      ) : (
        <ul className="grid grid-cols-2 gap-3 md:grid-cols-4 md:gap-4">
          {shown.map((template, place) => (
            <TemplateCard
              key={template.id}
              {...{ template, place }}
              onLook={() => dialogs.open('look', template)}
              onSelect={() => onSelect(template.id)}
            />
          ))}
        </ul>
      )}
      <PiledDialog of={dialogs} name="look">
        {(control, { id, name, description, preview_image }) => (
          <Dialog {...control} title={name} note={description} width="wide">
            {preview_image ? (
              <img src={mediaUrl(preview_image)} alt={name} className="w-full rounded-sm" />
            ) : (
              <EmptyState icon={<FileText />} title="Preview no disponible" />
            )}
            <DialogActions>
              <Button
                onClick={() => {
                  // The dialog closes right after the choice is reported, without waiting for the
                  // caller's work to finish.
                  onSelect(id)
                  control.onClose()
                }}
              >
                Usar esta plantilla
              </Button>
            </DialogActions>
          </Dialog>
        )}
      </PiledDialog>
    </div>
  )
}

const MARK = 'rounded-full bg-veil/80 px-2 py-0.5 text-note font-semibold text-white'

/**
 * The eye button opens the look; the check button and the text below the picture both select. The
 * price needs is_premium as well as a positive amount, so a premium template without a price shows
 * just its mark.
 */
function TemplateCard({
  template,
  place,
  onLook,
  onSelect,
}: {
  template: CvTemplate
  /**
   * The position among the filtered cards, used only to stagger their entrance: card 0 starts at
   * once, card 3 after 150 ms. The "backwards" fill holds the first frame during that delay, so a
   * card doesn't show before its turn.
   */
  place: number
  onLook: () => void
  onSelect: () => void
}) {
  const { name, description, preview_image, is_premium, price_usdt } = template
  // An empty keyword on the template also falls through to the one in config, because of ||.
  // Without any keyword the outer span is still drawn, which keeps "Premium" at the right end of
  // the row.
  const keyword = bareKeyword(template.modifier_keyword || template.config?.modifier_keyword)
  return (
    <li
      style={{ animationDelay: `${place * 50}ms`, animationFillMode: 'backwards' }}
      data-openable
      className="group animate-appear cursor-pointer overflow-hidden rounded-card border border-line bg-panel transition-colors hover:border-accent"
    >
      <div className="relative">
        <Photo
          sources={[mediaUrl(preview_image)]}
          sign={<FileText className="size-12" />}
          className="aspect-216/279"
        />
        <div className="absolute inset-x-1.5 top-1.5 flex flex-wrap justify-between gap-1">
          <span>{keyword && <span className={MARK}>#{keyword}</span>}</span>
          {is_premium && <span className={MARK}>Premium</span>}
        </div>
        {/* Always visible on touch screens, which have no hovering. */}
        <div className="absolute right-2 bottom-2 flex gap-2 transition-opacity group-focus-within:opacity-100 group-hover:opacity-100 pointer-fine:opacity-0">
          <IconButton label={`Ver ${name}`} icon={<Eye />} onClick={onLook} />
          <IconButton isMain label={`Usar ${name}`} icon={<Check />} onClick={onSelect} />
        </div>
      </div>
      <button type="button" onClick={onSelect} data-opener className="w-full p-3 text-left">
        <span className="block font-semibold">{name}</span>
        <span className="line-clamp-2 text-note text-soft">{description}</span>
        {is_premium && positive(price_usdt) && (
          <span className="font-semibold text-coin">{formatUsd(price_usdt)} USD</span>
        )}
      </button>
    </li>
  )
}
