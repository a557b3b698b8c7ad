import { useState } from 'react'
import { toast } from '@/ui/toast'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { ConfirmDialog } from '@/ui/ConfirmDialog'
import { Dialog, DialogActions } from '@/ui/Dialog'

export function Dialogs() {
  const [open, setOpen] = useState<'plain' | 'confirm' | null>(null)
  const close = () => setOpen(null)
  return (
    <Section title="Diálogos y avisos">
      <Card className="flex flex-wrap gap-3">
        <Button look="quiet" onClick={() => setOpen('plain')}>
          Diálogo
        </Button>
        <Button look="quiet" onClick={() => setOpen('confirm')}>
          Confirmación
        </Button>
        <Button look="quiet" onClick={() => toast.success('Pago recibido')}>
          Aviso
        </Button>
        <Dialog isOpen={open === 'plain'} title="Enviar Fuegos" onClose={close} onBack={close}>
          <p className="pb-5 text-soft">El contenido se desplaza; las acciones se quedan.</p>
          <DialogActions>
            <Button onClick={close}>Continuar</Button>
          </DialogActions>
        </Dialog>
        <ConfirmDialog
          isOpen={open === 'confirm'}
          title="¿Anular la factura?"
          confirmLabel="Anular"
          isDangerous
          onConfirm={close}
          onClose={close}
        >
          Se emitirá una nota de crédito.
        </ConfirmDialog>
      </Card>
    </Section>
  )
}
