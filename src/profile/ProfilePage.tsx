/*
 * Puts together the page of the signed-in user: a header card, lists and panels that partly depend
 * on roles, the account section and one dialog for the user's data. Profile holds the dialog's
 * state, and three ways lead into it: a tab left open earlier, the address, and the callbacks
 * handed to HeaderCard and Account. The last two pass through openMyData, which also decides
 * whether the security setup is forced. Both closing the dialog and completing that setup end in
 * closeMyData.
 */
import { use, useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { useFreshUser } from '@/core/session/useFreshUser'
import type { User } from '@/core/session/user'
import { MARKETING_TOOL_USERS } from '@/core/settings'
import { HeaderCard } from './header/HeaderCard'
import { MyActivity } from './lists/MyActivity'
import { MyAppointments } from './lists/MyAppointments'
import { MyBookings } from './lists/MyBookings'
import { MyDocuments } from './lists/MyDocuments'
import { MyOrders } from './lists/MyOrders'
import { MyRaffles } from './lists/MyRaffles'
import { askedTab } from './myData/askedTab'
import { tabLeftOpen } from './myData/begun'
import { Account } from './page/Account'
import { EntrepreneurPanel } from './page/EntrepreneurPanel'
import { LateSection } from './page/LateSection'
import { MyStores } from './page/MyStores'
import { ReturnToPayment } from './page/ReturnToPayment'
import { Referrals } from './people/Referrals'

/**
 * The lazy parts here are loaded through a dynamic import, and `then` picks the named export. A
 * static import of the same module elsewhere would put it back into the bundle of whoever imports
 * it.
 */
const MyDataModal = lazyPart(() => import('./myData/MyDataModal').then((m) => m.MyDataModal))
const SharedResourcesList = lazyPart(() =>
  import('./panels/SharedResourcesList').then((m) => m.SharedResourcesList),
)
const GiftLinks = lazyPart(() => import('./people/GiftLinks').then((m) => m.GiftLinks))
const BingoRoomsAdminPanel = lazyPart(() =>
  import('./panels/BingoRoomsAdminPanel').then((m) => m.BingoRoomsAdminPanel),
)
const RaffleCosts = lazyPart(() => import('./panels/RaffleCosts').then((m) => m.RaffleCosts))

/** Everything that belongs to the signed-in user. */
export function ProfilePage() {
  // Read again: staff may have confirmed an identity or changed a role meanwhile.
  const user = useFreshUser(true)
  // The key ties the state below to one user: when another id signs in, Profile is mounted anew,
  // and no open dialog or forced setup carries over.
  return user && <Profile key={user.id} user={user} />
}

function Profile({ user }: { user: User }) {
  const { isAdmin } = useAuth()
  const { isCovered } = use(OverThePage)
  // Worked out once, at mounting, and never set again. A tab left open counts only if nothing
  // covers the page at that moment.
  const [wasWaiting] = useState(() => !isCovered && tabLeftOpen() !== undefined)
  const dialogs = useDialogPile<{ myData: void }>(wasWaiting ? 'myData' : undefined)
  const [mustSetAnswer, setMustSetAnswer] = useState(false)
  // Called without arguments, as from the header card or the address, it sets the flag back to
  // false. So a setup forced earlier can't stick to an ordinary opening.
  const openMyData = ({ forceSecuritySetup = false } = {}) => {
    setMustSetAnswer(forceSecuritySetup)
    dialogs.open('myData')
  }
  // The router gives each navigation a new key, even one to the same address. Following the same
  // link twice therefore asks for the dialog twice, which `search` alone would not notice.
  const { search, key: visit } = useLocation()
  // As an effect event it sees the latest search and user without being run by them. If `user`
  // were a dependency, a freshly read user could open the dialog again after it was closed.
  const openFromAddress = useEffectEvent(() => {
    if (askedTab(search, user)) openMyData()
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit])
  const closeMyData = () => {
    setMustSetAnswer(false)
    dialogs.close('myData')
  }

  const holds = (role: string) => user.roles.includes(role)
  // Undefined without a username, and then no entry of the list below can equal it.
  const name = user.username?.toLowerCase()
  // Both sides are in lower case, so an entry "Ana" matches the username "ANA". Besides the
  // planner this opens the shared resources, which the role `marketing` opens as well, but without
  // the planner.
  const plansMarketing =
    isAdmin() || holds('ruvo') || MARKETING_TOOL_USERS.some((one) => one.toLowerCase() === name)

  return (
    <div className="mx-auto grid max-w-2xl grid-cols-1 items-start gap-x-6 gap-y-5 lg:max-w-none lg:grid-cols-[22.5rem_minmax(0,1fr)] lg:grid-rows-[auto_1fr]">
      <HeaderCard user={user} onVerify={() => openMyData()} />

      <div className="appear-in-turn grid grid-cols-1 gap-6 lg:row-span-2">
        <EntrepreneurPanel />
        <MyStores user={user} />
        <div className="grid grid-cols-1 gap-6 sm:grid-cols-2">
          <MyOrders userId={user.id} />
          <MyBookings userId={user.id} />
          <MyDocuments />
          <MyAppointments userId={user.id} offersPlanner={plansMarketing} />
        </div>
        <LateSection isShown={plansMarketing || holds('marketing')}>
          <SharedResourcesList user={user} />
        </LateSection>
        <LateSection isShown={holds('mavo')}>
          <GiftLinks userId={user.id} />
        </LateSection>
        <Referrals user={user} />
        <MyActivity userId={user.id} />
        <MyRaffles />
        <LateSection isShown={holds('mavo') || holds('admin')}>
          <BingoRoomsAdminPanel />
        </LateSection>
        <LateSection isShown={holds('mavo')}>
          <RaffleCosts />
        </LateSection>
      </div>

      <Account user={user} onOpenMyData={openMyData} />

      <ReturnToPayment />
      <PiledDialog of={dialogs} name="myData">
        {({ isOpen }) => (
          <MyDataModal
            isOpen={isOpen}
            onClose={closeMyData}
            forceSecuritySetup={mustSetAnswer}
            onSecuritySetupCompleted={closeMyData}
          />
        )}
      </PiledDialog>
    </div>
  )
}
