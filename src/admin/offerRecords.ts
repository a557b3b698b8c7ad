import type { ChangelogEntry } from '@/public_site/records'

/** All that an administrator writes of an entry of the changelog. */
export type ChangelogPayload = Required<
  Pick<ChangelogEntry, 'title' | 'category' | 'version' | 'is_published'>
> & { content_html: string }
