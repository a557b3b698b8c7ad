/*
 * Walks through a request to buy or withdraw Fires, from the form to its settlement, without
 * sending anything. The stage leads the way: send checks the form with refusalOf, and only an
 * accepted form starts the two timers that move it through sending and pending to settled. The
 * form's values stay in SimulatedWallet after the fields are gone, because Pending and Settled
 * work out their figures from them. The phase chooses the titles, the fields and the wording at
 * each step.
 */
import { ArrowLeft, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { formatAmount, formatFires } from '@/core/format'
import { Badge, Notice, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Figures } from '@/ui/Figures'
import { IconButton } from '@/ui/IconButton'
import { Spinner } from '@/ui/Spinner'
import { useTimeout } from '@/ui/useTimeout'
import type { WalletPhase } from '../records'
import { PanelTitle, PracticePanel } from './PracticePanel'
import { PurchaseForm } from './PurchaseForm'
import { EMPTY_FORM, figuresOf, refusalOf, type WalletPracticeForm } from './walletPractice'
import { WithdrawalForm } from './WithdrawalForm'

/**
 * What both result screens need to work out their figures. Within this module the name hides the
 * browser's own Request.
 */
interface Request {
  phase: WalletPhase
  form: WalletPracticeForm
}

/** The state of a request: its number, its status, and what that means for the money. */
function Standing({
  sign,
  title,
  phase,
  state,
  tone,
  children,
}: {
  sign: string
  title: string
  phase: WalletPhase
  state: string
  tone: Tone
  children: ReactNode
}) {
  // The status role lets screen readers announce the new state when it replaces the spinner, as
  // focus isn't moved to it.
  return (
    <div role="status" className="grid animate-appear justify-items-center gap-3 text-center">
      <span className="text-figure">{sign}</span>
      <strong className="text-section">{title}</strong>
      <span className="text-soft">
        #{phase === 'buy' ? 'REQ-7823' : 'RET-4521'} · Estado: <Badge tone={tone}>{state}</Badge>
      </span>
      {children}
    </div>
  )
}

function Pending({ phase, form }: Request) {
  // A withdrawal also lists the fee and the total, because the fee comes on top: 1000 Fires cost
  // 50 more, so 1050 are deducted. A purchase shows just the Fires, which for 2 dollars are 200.
  const { fires, fee, total } = figuresOf(phase, form)
  return (
    <Standing sign="⏳" title="Solicitud enviada" phase={phase} state="Pendiente" tone="warning">
      <div className="w-full">
        <Figures
          figures={[
            { label: 'Monto', value: formatFires(fires) },
            ...(phase === 'redeem'
              ? [
                  { label: 'Comision (5%)', value: `+${formatFires(fee)}` },
                  { label: 'Total deducido', value: formatFires(total), isTotal: true },
                ]
              : []),
          ]}
        />
      </div>
      <p className="text-soft">Un administrador revisara tu solicitud pronto.</p>
    </Standing>
  )
}

function Settled({ phase, form }: Request) {
  // A withdrawal reports the money paid out, which the fee doesn't reduce: 1000 Fires give 10 USD
  // or 400 Bs. The dollar text shows the first ten characters of the trimmed wallet address, which
  // a withdrawal keeps in form.hash.
  const { fires, usd, bs } = figuresOf(phase, form)
  if (phase === 'buy') {
    return (
      <Standing sign="✅" title="Solicitud aprobada" phase={phase} state="Aprobado" tone="good">
        <strong className="text-title text-good">+{formatFires(fires)} acreditados</strong>
      </Standing>
    )
  }
  return (
    <Standing sign="✅" title="Retiro procesado" phase={phase} state="Completado" tone="good">
      <strong className="text-title">{formatFires(fires)} retirados</strong>
      <span className="text-soft wrap-anywhere">
        {form.method === 'usdt'
          ? `~${formatAmount(usd)} USD enviados a tu wallet (${form.hash.trim().slice(0, 10)}...)`
          : `${formatAmount(bs)} Bs enviados a tu banco (${form.bank.trim()})`}
      </span>
    </Standing>
  )
}

/** Practises buying or withdrawing Fires. Leaving it in any way counts as done. */
export function SimulatedWallet({
  phase = 'buy',
  onComplete,
}: {
  phase?: WalletPhase
  onComplete: () => void
}) {
  const [form, setForm] = useState(EMPTY_FORM)
  const [refusal, setRefusal] = useState<string | null>(null)
  // Moves forward only; nothing leads from a later stage back to the form.
  const [stage, setStage] = useState<'form' | 'sending' | 'pending' | 'settled'>('form')
  // Each timer has a delay only in its own stage, so the second starts when the first has done its
  // work. An accepted request is settled 4.5 seconds after it was sent.
  useTimeout(stage === 'sending' ? 1500 : null, () => setStage('pending'))
  useTimeout(stage === 'pending' ? 3000 : null, () => setStage('settled'))

  // Merges into the form of the last render, so fields that change together belong in one call.
  const change = (changes: Partial<WalletPracticeForm>) => setForm({ ...form, ...changes })
  const send = () => {
    // Null means that the form is accepted. Storing the result either way also clears an earlier
    // refusal; editing a field doesn't, so the message stays until the next try.
    const reason = refusalOf(phase, form)
    setRefusal(reason)
    if (!reason) setStage('sending')
  }
  const title = phase === 'buy' ? 'Comprar Fuegos' : 'Solicitar Retiro'
  // Both candidates are declared at module level, so the type stays the same between renders. A
  // component created here would be mounted anew on each keystroke, and the field would lose its
  // focus.
  const PracticeForm = phase === 'buy' ? PurchaseForm : WithdrawalForm
  return (
    <PracticePanel
      label={title}
      header={
        <>
          <IconButton label="Volver" icon={<ArrowLeft />} onClick={onComplete} />
          <PanelTitle>{title}</PanelTitle>
          <IconButton label="Cerrar" icon={<X />} onClick={onComplete} />
        </>
      }
      // The warning is needed because the accounts shown are the platform's real ones.
      notice={
        <Notice tone="warning" title="Esto es una práctica: no envíes dinero.">
          Aquí no se registra ninguna solicitud.
        </Notice>
      }
    >
      {stage === 'form' && (
        <>
          <PracticeForm form={form} onChange={change} />
          {refusal && (
            <p role="alert" className="text-bad">
              {refusal}
            </p>
          )}
          <div className="flex gap-3 *:flex-auto">
            <Button look="quiet" onClick={onComplete}>
              Cancelar
            </Button>
            <Button onClick={send}>
              {phase === 'buy' ? 'Enviar Solicitud' : 'Confirmar Retiro'}
            </Button>
          </div>
        </>
      )}
      {stage === 'sending' && (
        <div className="grid justify-items-center gap-4 py-8">
          <Spinner className="size-10 text-accent" />
          Enviando solicitud...
        </div>
      )}
      {stage === 'pending' && <Pending {...{ phase, form }} />}
      {stage === 'settled' && <Settled {...{ phase, form }} />}
      {(stage === 'pending' || stage === 'settled') && (
        <Button onClick={onComplete}>Continuar</Button>
      )}
    </PracticePanel>
  )
}
