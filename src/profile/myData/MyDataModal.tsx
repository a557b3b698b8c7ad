/*
 * Shows the dialog in which a signed-in user edits their data, tab by tab. The outer component
 * waits for a user; the inner one creates the state behind the tabs through hooks and hands it to
 * the panel on show. The password gate comes before the hooks that take it. An address or a forced
 * security setup can switch the tab during render. Leaving has two steps: `close` decides whether
 * the dialog may go, and `forget` clears what was entered once it has closed.
 */
import { type ReactNode, useState } from 'react'
import { useLocation } from 'react-router'
import { PasswordConfirmModal } from '@/accounts/PasswordConfirmModal'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { Tabs } from '@/ui/Tabs'
import { KycVerificationPanel } from '../identity/KycVerificationPanel'
import { useSubmission } from '../identity/useSubmission'
import { askedTab } from './askedTab'
import { tabLeftOpen } from './begun'
import { PayoutTab } from './PayoutTab'
import { PhoneTab } from './PhoneTab'
import { PrivacyTab } from './PrivacyTab'
import { ContactTab, ProfileActions, ProfileTab } from './ProfileTabs'
import { SecurityTab } from './SecurityTab'
import { TelegramTab } from './TelegramTab'
import { useDeletion } from './useDeletion'
import { useOpening } from './useOpening'
import { usePasswordGate } from './usePasswordGate'
import { usePayoutData } from './usePayoutData'
import { usePhoneCheck } from './usePhoneCheck'
import { useProfileForm } from './useProfileForm'
import { useSecurityEditor } from './useSecurityEditor'

const PasswordModal = lazyPart(() =>
  import('@/accounts/PasswordModal').then((m) => m.PasswordModal),
)

const TABS = [
  { value: 'profile', icon: '👤', label: 'Perfil' },
  { value: 'contact', icon: '📧', label: 'Contacto' },
  { value: 'phone', icon: '📱', label: 'Teléfono' },
  { value: 'telegram', icon: '💬', label: 'Telegram' },
  { value: 'security', icon: '🔒', label: 'Seguridad' },
  { value: 'payout', icon: '💳', label: 'Datos de Retiro' },
  { value: 'kyc', icon: '🛡️', label: 'Verificación' },
  { value: 'privacy', icon: '🔏', label: 'Privacidad' },
] as const
/**
 * Ties the tab state and the panels to `TABS`, so that a new tab without a panel doesn't compile.
 */
type TabId = (typeof TABS)[number]['value']

const UNSAVED = '¿Deseas salir sin guardar los cambios?'

export interface MyDataModalProps {
  isOpen: boolean
  onClose: () => void
  /** Whether a security answer must be set before the dialog can be closed. */
  forceSecuritySetup?: boolean
  /**
   * Handed to the security editor; the dialog itself doesn't call it.
   */
  onSecuritySetupCompleted?: () => void
}

/** "Mis Datos": how the platform knows, reaches and pays a user. */
export function MyDataModal(props: MyDataModalProps) {
  const { user } = useAuth()
  // The key mounts a fresh `MyData` when another user signs in, so nothing typed for one account
  // carries over to the next.
  return user && <MyData key={user.id} user={user} {...props} />
}

/** Holds the state of all tabs, so that changing the tab loses nothing. */
function MyData({
  user,
  isOpen,
  onClose,
  forceSecuritySetup = false,
  onSecuritySetupCompleted,
}: MyDataModalProps & { user: User }) {
  // `tabLeftOpen` is asked once, at mount. A tab asked for by the address still wins, because the
  // block below runs in the first render, too.
  const [tab, setTab] = useState<TabId>(() => tabLeftOpen() ?? 'profile')
  const { search, key: visit } = useLocation()
  const [lastVisit, setLastVisit] = useState<string>()
  // Setting state during render makes React start over before it paints, so the old tab doesn't
  // flash; storing the visit first ends the loop. The location key differs for each navigation, so
  // following the same link twice opens its tab again. Without an asked tab the current one stays.
  if (visit !== lastVisit) {
    setLastVisit(visit)
    setTab(askedTab(search, user) ?? tab)
  }
  const opening = useOpening(isOpen)
  const gate = usePasswordGate(user)
  const profile = useProfileForm(user, opening, gate, onClose)
  const phone = usePhoneCheck(user, opening, gate)
  const security = useSecurityEditor(user, gate, onSecuritySetupCompleted)
  const payout = usePayoutData(user, opening)
  const papers = useSubmission()
  const deletion = useDeletion(user, onClose)
  const isBusy = [gate, profile, phone, security, payout].some((part) => part.isRunning)

  // Turns false by itself as soon as the user has a security answer, which lets the dialog close
  // again.
  const isForced = isOpen && forceSecuritySetup && !user.security_answer
  const [wasForced, setWasForced] = useState(false)
  // Acts only when the value changes. It stands after the visit block, so 'security' wins over a
  // tab from the address. Later the user may look at other tabs, but `close` still refuses.
  if (isForced !== wasForced) {
    setWasForced(isForced)
    if (isForced) {
      setTab('security')
      security.startEditing()
    }
  }

  const close = () => {
    // While the answer is missing, closing only explains why it can't. Otherwise a changed profile
    // form needs a yes; after a no, the form, the gate and the dialog stay as they are.
    if (isForced) {
      toast.error('Debes configurar tu respuesta de seguridad para continuar')
    } else if (!profile.form.isChanged || window.confirm(UNSAVED)) {
      profile.form.reset()
      gate.giveUp()
      onClose()
    }
  }
  // Runs through `onClosed`. The state lives in this component and not in the dialog, so
  // passwords, codes or photos would otherwise still be there at the next opening.
  const forget = () => {
    phone.forget()
    security.forgetPassword()
    payout.forget()
    papers.forget()
    deletion.setText('')
  }

  // Only the element of the current tab is rendered, so a panel loses its own state when the tab
  // changes. What must last belongs in the hooks above.
  const panels: Record<TabId, ReactNode> = {
    profile: <ProfileTab {...{ user, profile }} />,
    contact: <ContactTab profile={profile} />,
    phone: <PhoneTab {...{ user, phone, isBusy }} />,
    telegram: <TelegramTab {...{ user, gate }} />,
    security: <SecurityTab {...{ user, security, isBusy }} />,
    payout: <PayoutTab {...{ payout, isBusy }} onOpenContact={() => setTab('contact')} />,
    kyc: <KycVerificationPanel submission={papers} />,
    privacy: <PrivacyTab deletion={deletion} />,
  }

  return (
    <>
      {/* Asks before a notice leads to another page. Outside the dialog, whose closing asks by itself. */}
      {isOpen && (profile.form.isChanged || payout.form.isChanged) && (
        <AskBeforeLeaving question={UNSAVED} />
      )}
      <Dialog isOpen={isOpen} title="Mis Datos" width="wide" onClose={close} onClosed={forget}>
        {/* Asks before the photos of the card and the face are lost, as when a game calls the user. */}
        {papers.isUnsent && (
          <AskBeforeLeaving question="Falta enviar tus documentos. ¿Salir y perder las fotos?" />
        )}
        {/* The fixed height keeps the tabs in place, even with little content. */}
        <div className="flex min-h-[min(43rem,94dvh_-_7rem)] flex-col justify-between">
          <Tabs label="Mis Datos" tabs={TABS} value={tab} onChange={setTab} isTiled>
            {panels[tab]}
          </Tabs>
          {(tab === 'profile' || tab === 'contact') && (
            <ProfileActions {...{ profile, isBusy }} onCancel={close} />
          )}
        </div>
        <PasswordConfirmModal {...gate.confirmation} />
        <MountOnOpen {...gate.firstPassword}>
          <PasswordModal {...gate.firstPassword} />
        </MountOnOpen>
        {/* Not after an account was deleted: nobody can sign in to it. */}
        {tab !== 'privacy' && <SignInOnTheSpot />}
      </Dialog>
    </>
  )
}
