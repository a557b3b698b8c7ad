/*
 * Lists the stores where the user works, or skips the list and redirects when the address asks for
 * a target that exactly one store can serve. The memberships from one query feed both the redirect
 * and the cards.
 */
import { useQuery } from '@tanstack/react-query'
import { Store } from 'lucide-react'
import { Navigate, useSearchParams } from 'react-router'
import { getBackendErrorMessage } from '@/core/net/failures'
import type { User } from '@/core/session/user'
import { allStaffMembershipsQuery } from '@/store/people/staffMemberships'
import { Loaded } from '@/ui/lists/Loaded'
import { ProfileSection, Sentence } from './ProfileSection'
import { StoreCard } from './StoreCard'
import { shortcutOf } from './storeRoles'

export function MyStores({ user }: { user: User }) {
  const [params] = useSearchParams()
  const stores = useQuery(allStaffMembershipsQuery(user.id))
  // Stays undefined until the memberships are there, so a visit with greenTarget shows the loading
  // sentence first and redirects afterwards.
  const shortcut = stores.data && shortcutOf(params.get('greenTarget'), stores.data)
  // Replaces the history entry: otherwise Back would return to the address with greenTarget and
  // redirect again at once.
  if (shortcut) return <Navigate replace to={shortcut} />

  const why = getBackendErrorMessage(stores.error, 'Error desconocido')
  return (
    <ProfileSection icon={<Store />} title="Mis tiendas">
      <Loaded
        // The list that the device remembers counts as an answer, also without a network.
        read={{ ...stores, isPlaceholderData: false }}
        failure={`Error al cargar tus tiendas: ${why}`}
        skeleton={<Sentence>Cargando tiendas...</Sentence>}
      >
        {(entries) =>
          entries.length === 0 ? (
            <Sentence>No tienes tiendas asociadas</Sentence>
          ) : (
            entries.map((entry) => (
              <StoreCard key={entry.id} entry={entry} referrerCode={user.my_referrer_code} />
            ))
          )
        }
      </Loaded>
    </ProfileSection>
  )
}
