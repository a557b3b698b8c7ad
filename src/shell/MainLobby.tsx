/*
 * Draws the start page, and lets its reads begin before it is drawn. `readLobby` hands the offers,
 * the fiat rate and the memberships to `readAhead`; `MainLobby` then asks for the memberships with
 * the same query builder. That one read decides between skeleton and page, and whether the offers
 * stand above or below the stores.
 */
import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/money/fiat'
import { readAhead } from '@/core/net/readAhead'
import { useAuth } from '@/core/session/session'
import { storedUser } from '@/core/session/storedSession'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'
import { CreateRoom } from './lobby/CreateRoom'
import { DailyWays } from './lobby/DailyWays'
import { EarningGuide } from './lobby/EarningGuide'
import { MyRooms } from './lobby/MyRooms'
import { OffersCarousel } from './lobby/OffersCarousel'
import { OpenGames } from './lobby/OpenGames'
import { lobbyQueries } from './lobby/queries'
import { QuickJoin } from './lobby/QuickJoin'
import { StoreBlock } from './lobby/StoreBlock'
import { TransportPreview } from './lobby/TransportPreview'

/**
 * Takes the user from storage, since a hook can't be called outside a component. Without a stored
 * id the last entry is just a plain value, which `Promise.all` passes through.
 */
export function readLobby() {
  const userId = storedUser()?.id
  return Promise.all([
    readAhead(lobbyQueries.offers),
    readAhead(fiatQuery),
    userId && readAhead(staffMembershipsQuery(userId)),
  ])
}

const LobbySkeleton = () => (
  <div className="grid gap-3">
    <Skeleton className="h-50" />
    <Skeleton className="h-48" />
    <Skeleton className="h-40" />
  </div>
)

/** The start page of signed-in users: offers, the stores where they work, games. */
export function MainLobby() {
  const { user, hasRole } = useAuth()
  const memberships = useQuery(staffMembershipsQuery(user?.id))
  // An empty list also stands for a read that is pending or failed without data, so the offers
  // then come first. They move to another slot once stores arrive, which mounts the carousel anew.
  const stores = memberships.data ?? []
  const isDriver = hasRole('transportista') || hasRole('admin')

  // The stores' cards stand on top. If the user probably has some, the page waits for them on the
  // first visit, so that nothing moves away under a finger.
  const mayHaveStores = Boolean(user?.home_store_id)
  // `failureReason` is set from the first failed attempt, while `isPending` stays true during the
  // retries. So one failure already ends the skeleton, and the rest of the lobby doesn't wait for
  // the last retry.
  const isUnsettled = memberships.isPending && !memberships.failureReason && mayHaveStores

  return (
    <>
      <h1 className="mb-4 text-title">Lobby</h1>
      {isUnsettled ? (
        <LobbySkeleton />
      ) : (
        <div className="grid gap-5 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)] lg:grid-rows-[auto_1fr]">
          <div className="grid min-w-0 content-start gap-3">
            {mayHaveStores && hasFailed(memberships) && (
              <ReadFailure read={memberships} failure="No pudimos leer tus tiendas" />
            )}
            {stores.length === 0 && <OffersCarousel />}
            {stores.map((store) => (
              <StoreBlock key={store.id} {...{ store, stores }} />
            ))}
            {stores.length > 0 && <OffersCarousel />}
            {isDriver && <TransportPreview />}
          </div>
          <div className="grid min-w-0 content-start gap-3 lg:col-start-2 lg:row-span-2 lg:row-start-1">
            <DailyWays />
            <CreateRoom />
            <QuickJoin />
            <EarningGuide />
          </div>
          <div className="grid min-w-0 content-start gap-5">
            <MyRooms />
            <OpenGames />
          </div>
        </div>
      )}
    </>
  )
}
