import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'
import {
  GREEN_BUTTON_ACTIONS,
  type GreenButtonAction,
  isAllowed,
  type StoreAccess,
} from '../greenButtonActions'

/** The menu in which a user chooses what the green button does. */
export function GreenMenu({
  isOpen,
  onClose,
  access,
  current,
  onChoose,
  onSwitchAccount,
}: {
  isOpen: boolean
  onClose: () => void
  access: StoreAccess
  current: GreenButtonAction
  onChoose: (action: GreenButtonAction) => void
  onSwitchAccount: () => void
}) {
  // Memoised code is longer, and every first visit would load it.
  'use no memo'
  return (
    <Dialog isOpen={isOpen} title="Botón verde" onClose={onClose}>
      <List>
        {GREEN_BUTTON_ACTIONS.filter(({ value }) => isAllowed(value, access)).map(
          ({ value, label }) => (
            <ListRow
              key={value}
              title={label}
              note={value === current && 'Seleccionado'}
              isSelected={value === current}
              onPress={() => onChoose(value)}
            />
          ),
        )}
        <ListRow title="👥 Cambiar de cuenta" onPress={onSwitchAccount} />
      </List>
    </Dialog>
  )
}
