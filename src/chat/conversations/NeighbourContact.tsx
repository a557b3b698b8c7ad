import { useStoreBySlug } from '@/store/storeBySlug'
import { Loaded } from '@/ui/lists/Loaded'
import { SellerContact } from '../SellerContact'

/** The neighbour's contact data: a garage sale has no staff to read messages. */
export const NeighbourContact = ({ slug }: { slug: string }) => (
  <div className="overflow-y-auto p-4">
    <Loaded read={useStoreBySlug(slug)} failure="No pudimos cargar el contacto">
      {({ store: { name, location, contact_phone, contact_email } }) => (
        <SellerContact
          name={name}
          place={location?.label}
          phone={contact_phone}
          email={contact_email}
        />
      )}
    </Loaded>
  </div>
)
