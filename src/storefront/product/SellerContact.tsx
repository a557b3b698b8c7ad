/*
 * Draws a card with the seller's name and place, each left out if the product lacks it, above a
 * WhatsApp link that is there in any case.
 */
import { MapPin, MessageCircle } from 'lucide-react'
import { digitsOf } from '@/core/typedNumbers'
import type { Product } from '@/store/records'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'

/** Who sells a listing of the market, and how to reach them. */
export const SellerContact = ({
  phone,
  product: { store_name, store_location },
}: {
  /**
   * Needs its country code: wa.me takes the international number in digits only, and `digitsOf` is
   * the only change made here.
   */
  phone: string
  product: Product
}) => (
  <Card className="grid gap-2 bg-raised">
    <h3 className="font-semibold">Datos del Emprendedor</h3>
    {store_name && (
      <p>
        <span className="text-soft">Nombre:</span> {store_name}
      </p>
    )}
    {store_location && (
      <p className="flex items-center gap-2 text-soft">
        <MapPin className="size-4 shrink-0" />
        {store_location}
      </p>
    )}
    <a
      href={`https://wa.me/${digitsOf(phone)}`}
      target="_blank"
      rel="noopener noreferrer"
      className={buttonClass({ look: 'quiet' })}
    >
      <MessageCircle />
      Contactar por WhatsApp
    </a>
  </Card>
)
