/*
 * Lists the franchises and opens a franchise's own page when its row is pressed. The query joins
 * the pages that were read and removes doubles by slug before the rows are drawn here.
 */
import { useInfiniteQuery } from '@tanstack/react-query'
import { ChevronRight } from 'lucide-react'
import { useNavigate } from 'react-router'
import { countOf } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { Avatar } from '@/ui/Avatar'
import { List, ListRow } from '@/ui/lists/List'
import { Skeleton } from '@/ui/Skeleton'
import { PagedList } from '../home/PagedList'
import { marketQueries } from '../queries'
import type { Franchise } from '../records'

export function Franchises() {
  // The hook sits among the props but still runs on every render, so it must not be moved behind a
  // condition.
  return (
    <PagedList
      title="Franquicias"
      read={useInfiniteQuery(marketQueries.franchises)}
      failure="No pudimos cargar las franquicias"
      skeleton={<Skeleton className="h-16.5 rounded-card!" />}
    >
      {(franchises) => (
        <List>
          {franchises.map((franchise) => (
            <FranchiseRow key={franchise.id} franchise={franchise} />
          ))}
        </List>
      )}
    </PagedList>
  )
}

function FranchiseRow({ franchise }: { franchise: Franchise }) {
  // The id serves the versioned logo address, while the slug leads to the page. The count comes
  // with both word forms, for one branch and for several.
  const { id, slug, name, logo_url, store_count } = franchise
  const navigate = useNavigate()
  return (
    <ListRow
      icon={<Avatar isSquare name={name} src={mediaUrlVersioned(logo_url, id)} />}
      title={name}
      note={countOf(store_count, 'sucursal', 'sucursales')}
      end={<ChevronRight className="size-5 text-soft" />}
      onPress={() => void navigate(paths.franchise(slug))}
    />
  )
}
