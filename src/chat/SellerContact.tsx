/*
 * Shows a seller's name and place and a single way to reach them. A phone comes first, as a
 * WhatsApp link; without one an email becomes a mail link, and without either a short note stands
 * there. Empty texts count as not given, like null and undefined.
 */
import { Mail, MapPin, MessageCircle } from 'lucide-react'
import { normalizeVenezuelanPhone } from '@/core/phones'
import { digitsOf } from '@/core/typedNumbers'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'

/** The neighbour behind a garage sale, and how to reach them. */
export const SellerContact = ({
  name,
  place,
  phone,
  email,
}: {
  name: string | undefined
  place: string | undefined
  /**
   * Normalised before its digits are taken, because a wa.me link needs the full international
   * number without plus sign, spaces or dashes.
   */
  phone: string | null | undefined
  /** Used if there is no phone. */
  email: string | null | undefined
}) => (
  <Card className="grid gap-2 bg-raised wrap-anywhere">
    <h3 className="font-semibold">Datos del Emprendedor</h3>
    {name && (
      <p>
        <span className="text-soft">Nombre:</span> {name}
      </p>
    )}
    {place && (
      <p className="flex items-center gap-2 text-soft">
        <MapPin className="size-4 shrink-0" />
        {place}
      </p>
    )}
    {phone ? (
      <a
        href={`https://wa.me/${digitsOf(normalizeVenezuelanPhone(phone))}`}
        target="_blank"
        rel="noopener noreferrer"
        className={buttonClass({ look: 'quiet' })}
      >
        <MessageCircle />
        Contactar por WhatsApp
      </a>
    ) : email ? (
      <a href={`mailto:${encodeURI(email)}`} className={buttonClass({ look: 'quiet' })}>
        <Mail />
        Escribir por correo
      </a>
    ) : (
      <p className="text-soft">Aún no muestra un teléfono.</p>
    )}
  </Card>
)
