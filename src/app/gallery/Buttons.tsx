/*
 * Renders one card with the button, icon button, menu and spinner variants side by side, so that
 * their looks can be compared. It holds no state and takes no props. The plain buttons have no
 * handlers; the two menu items respond with a toast.
 */
import { Bell, Ellipsis, Pencil, Send, Trash2 } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/overlays/Menu'
import { toast } from '@/ui/overlays/toast'
import { Spinner } from '@/ui/Spinner'

/**
 * The busy and disabled looks are set by fixed props, and so is the count of 3 on the bell.
 */
export function Buttons() {
  return (
    <Section title="Botones">
      <Card className="flex flex-wrap items-center gap-3">
        <Button icon={<Send />}>Enviar</Button>
        <Button look="quiet">Cancelar</Button>
        <Button look="plain">Ver más</Button>
        <Button look="danger">Eliminar</Button>
        <Button isBusy>Enviando...</Button>
        <Button disabled>Siguiente</Button>
        <Button size="small" look="quiet">
          Pequeño
        </Button>
        <IconButton label="Avisos" icon={<Bell />} count={3} />
        <Menu
          trigger={<IconButton isPlain label="Más acciones" icon={<Ellipsis />} />}
          items={[
            { label: 'Editar', icon: <Pencil />, onSelect: () => toast('Editar') },
            {
              label: 'Eliminar',
              icon: <Trash2 />,
              isDangerous: true,
              // Uses the error toast where "Editar" uses the neutral one. Nothing is deleted.
              onSelect: () => toast.error('Eliminado'),
            },
          ]}
        />
        <Spinner className="text-accent" />
      </Card>
    </Section>
  )
}
