import { SupportLink } from '@/core/links/SupportLink'

/** Leads to support: the chat of a ride ends with it, and neither of the two has the other's phone. */
export const LeftInVehicle = () => (
  <>
    ¿Quedó algo en el vehículo? <SupportLink />
  </>
)
