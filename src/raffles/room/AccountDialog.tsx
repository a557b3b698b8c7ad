import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import {
  ACCOUNT_TYPE_OPTIONS,
  BANK_OPTIONS,
  fullBankName,
  wholeAccount,
} from '../purchase/bankAccount'
import type { Raffle, RaffleBankingInfo } from '../records'
import { useUpdateRaffle } from '../writes'

const tidied = (typed: RaffleBankingInfo): RaffleBankingInfo => ({
  accountHolder: typed.accountHolder.trim(),
  bankCode: typed.bankCode,
  bankName: typed.bankName.trim() || fullBankName(typed.bankCode),
  accountNumber: typed.accountNumber.trim(),
  accountType: typed.accountType,
  idNumber: typed.idNumber.trim(),
  phone: typed.phone.trim(),
})

/** The account that the buyers of a prize raffle pay into. */
export function AccountDialog({ raffle, ...control }: DialogControl & { raffle: Raffle }) {
  const update = useUpdateRaffle(raffle.code, 'Error actualizando datos bancarios')
  // What was typed and is found again would pass for what the buyers see.
  const [wasLeftUnsaved, setWasLeftUnsaved] = useState(false)
  const form = useKeptForm({
    // Its number is looked up in the bank's application.
    keptAs: `raffle-account:${raffle.code}`,
    lastsMs: AN_HOUR_MS,
    initial: wholeAccount(raffle.prizeMeta?.bankingInfo),
    // What was typed is still there when it opens again.
    dropsWork: true,
    async send(account) {
      const prizeMeta = { ...raffle.prizeMeta!, bankingInfo: tidied(account) }
      if (!(await update.run({ prizeMeta }))) return false
      toast.success('Datos bancarios actualizados')
      control.onClose()
    },
  })
  // Saved or discarded: what is typed next wasn't left.
  if (wasLeftUnsaved && !form.isChanged) setWasLeftUnsaved(false)
  const close = () => {
    setWasLeftUnsaved(form.isChanged)
    control.onClose()
  }
  const chooseBank = (bankCode: string) =>
    form.set({ bankCode, bankName: fullBankName(bankCode) || form.values.bankName })
  return (
    <Dialog
      isOpen={control.isOpen}
      onClose={close}
      title="Datos de pago del anfitrión"
      note="Ajusta la cuenta donde los participantes enviarán sus pagos."
      width="wide"
    >
      <Form form={form} className="grid grid-cols-1 gap-4 sm:grid-cols-2">
        {(wasLeftUnsaved || form.isRestored) && (
          <div className="sm:col-span-2">
            <Notice tone="warning" title="Cambios sin guardar">
              <p>Los participantes aún ven la cuenta anterior.</p>
              <Button look="quiet" size="small" className="mt-3" onClick={form.reset}>
                Descartar cambios
              </Button>
            </Notice>
          </div>
        )}
        <TextField
          label="Nombre del titular"
          placeholder="Nombre completo"
          {...form.field('accountHolder')}
        />
        <TextField label="Cédula / ID" placeholder="V-12345678" {...form.field('idNumber')} />
        <SelectField
          label="Banco"
          placeholder="Seleccionar banco..."
          options={BANK_OPTIONS}
          value={form.values.bankCode}
          onChange={chooseBank}
        />
        <SelectField
          label="Tipo de cuenta"
          options={ACCOUNT_TYPE_OPTIONS}
          {...form.field('accountType')}
        />
        <TextField
          label="Número de cuenta"
          placeholder="0000-0000-00-0000000000"
          {...form.field('accountNumber')}
        />
        <TextField
          label="Teléfono de contacto"
          type="tel"
          placeholder="0414-1234567"
          {...form.field('phone')}
        />
      </Form>
      <DialogActions>
        <Button look="quiet" onClick={close}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>
          {form.isSending ? 'Guardando...' : 'Guardar cambios'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
