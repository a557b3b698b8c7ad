import type { Franchise, Place } from '@/market/records'

type Emptied<Row, Name extends keyof Row> = { [Field in Name]-?: NonNullable<Row[Field]> | null }

/** All of a place: an emptied field travels as null, which clears it. */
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
  /** Absent when the stored one is null and nobody typed another. */
  slug?: string
  name?: string
}
