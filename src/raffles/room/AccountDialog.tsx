/*
 * Lets the host edit the account that buyers pay into, starting from what the raffle's prize data
 * already holds. The form hook owns the entries and the sending state, and the fields and both
 * buttons read from it. On submit the entries are tidied, merged into the raffle's prize data and
 * sent through the update hook. The dialog closes itself after a successful save; a failed one
 * leaves it open.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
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

/**
 * Trims the typed texts and passes the two chosen codes through unchanged. A bank name that is
 * blank after trimming falls back to the full name for the code, so "  " becomes whatever
 * fullBankName returns.
 */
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
  // The raffle code is part of the key, so entries for one raffle don't turn up in another's
  // dialog: code AB12 keeps its own under "raffle-account:AB12".
  const form = useKeptForm({
    // The entries are kept: the host looks the account up in the bank's application.
    keptAs: `raffle-account:${raffle.code}`,
    lastsMs: AN_HOUR_MS,
    isOpen: control.isOpen,
    initial: wholeAccount(raffle.prizeMeta?.bankingInfo),
    async send(account) {
      // The spread carries the other prize fields, such as the description and value, into the
      // object that is sent. Without it the update would contain bankingInfo alone.
      const prizeMeta = { ...raffle.prizeMeta!, bankingInfo: tidied(account) }
      // Leaves before the toast and the closing when the update reports failure, so success is
      // announced for a save that went through.
      if (!(await update.run({ prizeMeta }))) return false
      toast.success('Datos bancarios actualizados')
      control.onClose()
    },
  })
  // Code and name are set in one call so that they change together. The name already in the form
  // stays when fullBankName has none for the chosen code.
  const chooseBank = (bankCode: string) =>
    form.set({ bankCode, bankName: fullBankName(bankCode) || form.values.bankName })
  return (
    <Dialog
      {...control}
      onClosed={form.reset}
      title="Datos de pago del anfitrión"
      note={
        form.isRestored ? UNSAVED : 'Ajusta la cuenta donde los participantes enviarán sus pagos.'
      }
      width="wide"
      isBusy={form.isSending}
    >
      <Form form={form} isClosed={form.isSending} className="grid grid-cols-1 gap-4 sm:grid-cols-2">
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
        <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(control.onClose)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>
          {form.isSending ? 'Guardando...' : 'Guardar cambios'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
