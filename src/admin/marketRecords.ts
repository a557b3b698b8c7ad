import type { Franchise, Place } from '@/market/records'

type Emptied<Row, Name extends keyof Row> = { [Field in Name]-?: NonNullable<Row[Field]> | null }

/** All fields of a place. An emptied field is sent as null, which clears it. */
export interface PlacePayload
  extends
    Required<Pick<Place, 'slug' | 'name' | 'place_type' | 'status'>>,
    Emptied<
      Place,
      | 'description'
      | 'logo_url'
      | 'cover_url'
      | 'contact_phone'
      | 'contact_email'
      | 'website_url'
      | 'map_url'
      | 'capacity'
      | 'event_start_date'
      | 'event_end_date'
    > {
  location: { city: string | null; address: string | null }
}

export interface FranchisePayload
  extends
    Required<Pick<Franchise, 'status'>>,
    Emptied<
      Franchise,
      'description' | 'logo_url' | 'cover_url' | 'website_url' | 'contact_email' | 'contact_phone'
    > {
  /** Left out if neither a stored nor a typed one exists. */
  slug?: string
  name?: string
}
