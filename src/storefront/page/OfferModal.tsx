/*
 * Fits a store's offer into a confirm dialog: accepting and closing are passed straight to the
 * parent, which also says when a claim is running.
 */
import { mediaUrl } from '@/core/links/media'
import { toNumber } from '@/core/numbers'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'

/** A store's offer, which can be taken or left. */
export function OfferModal({
  isOpen,
  offer,
  isClaiming,
  accept,
  close,
}: {
  isOpen: boolean
  /**
   * While this is null the dialog stays closed, even if `isOpen` is true.
   */
  offer: OgtOffer | null
  isClaiming: boolean
  accept: () => void
  close: () => void
}) {
  const title = offer?.title || 'Oferta'
  // The first address that is not empty wins: `||` skips an empty string as well as null. With
  // none, the picture is left out.
  const picture = offer?.hero_image_url || offer?.lobby_image_url || offer?.image_url
  return (
    <ConfirmDialog
      isOpen={isOpen && offer !== null}
      title={title}
      confirmLabel="Aprovechar"
      cancelLabel="Ahora no"
      isBusy={isClaiming}
      onConfirm={accept}
      onClose={close}
    >
      {picture && (
        <img
          src={mediaUrl(picture)}
          alt={title}
          className="mb-4 max-h-[45dvh] w-full rounded-field object-contain"
        />
      )}
      {offer?.body && <p className="mb-2 wrap-anywhere whitespace-pre-line">{offer.body}</p>}
      <p className="font-semibold text-ink">Cantidad: {toNumber(offer?.quantity) || 1}</p>
    </ConfirmDialog>
  )
}
