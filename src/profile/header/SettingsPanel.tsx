/*
 * Shows the app's settings and a button that fetches the app again. The theme is held in local
 * state and also handed to the theme module, while the green button's action is read through a
 * hook and saved under the user's id. The push switch takes nothing from here and works on its
 * own.
 */
import { Download } from 'lucide-react'
import { useState } from 'react'
import { DEFAULT_DOWNLOAD_URL, openInAppBrowser } from '@/core/device/nativeShell'
import { chooseTheme, readTheme } from '@/core/device/theme'
import { baseOrigin, isNativeShell } from '@/core/environment'
import {
  GREEN_BUTTON_ACTIONS,
  saveGreenButtonAction,
  useGreenButtonAction,
} from '@/shell/greenButtonActions'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { PushSwitch } from './PushSwitch'

const THEMES = [
  { value: 'blue-cristal', label: 'Blue Cristal (Predeterminado)' },
  { value: 'white-sky', label: 'White Sky (Claro)' },
]

function downloadApp(): void {
  // The current time makes each address a new one, so a cached copy of an earlier download isn't
  // served. The `?` is added here, so DEFAULT_DOWNLOAD_URL must not bring a query of its own.
  const address = `${baseOrigin}${DEFAULT_DOWNLOAD_URL}?_ts=${Date.now()}`
  // With `noopener` the new tab gets no handle on this page.
  const openBeside = () => window.open(address, '_blank', 'noopener,noreferrer')
  // Inside the native shell the in-app browser is tried first, and a new tab is the fallback if
  // its promise rejects. Elsewhere the tab is opened directly within the click, which popup
  // blockers allow.
  if (isNativeShell) openInAppBrowser(address).catch(openBeside)
  else openBeside()
}

/** Settings of this device, for all accounts on it. */
export function SettingsPanel({ userId }: { userId: string }) {
  // `readTheme` is passed uncalled, so React runs it for the first render only.
  const [theme, setTheme] = useState(readTheme)
  // The choice is shown as it was made. The header checks the user's rights.
  const action = useGreenButtonAction(userId, { canUsePos: true, canUseDashboard: true })

  return (
    <div className="grid animate-appear grid-cols-1 gap-5 border-t border-line pt-4">
      <div className="grid gap-1.5">
        <Button look="quiet" icon={<Download />} onClick={downloadApp}>
          Actualizar app
        </Button>
        <p className="text-note text-faint">
          Usa este botón si la actualización automática no se aplicó correctamente.
        </p>
      </div>
      <PushSwitch />
      <SelectField
        label="Apariencia de la app:"
        hint="Cambia entre el tema oscuro de cristal azul y un tema claro tipo cielo."
        options={THEMES}
        value={theme}
        onChange={(chosen) => {
          // The field shows `theme`, so without this line it would keep the old choice although
          // the theme had changed.
          setTheme(chosen)
          chooseTheme(chosen)
        }}
      />
      <p className="flex items-center justify-between text-note font-medium text-soft">
        Región e Idioma:
        <Badge>🇻🇪 ES (VZLA)</Badge>
      </p>
      <SelectField
        label="Comportamiento del botón verde (usuarios online):"
        hint="Si tienes varias tiendas y eliges POS o Panel de tienda, el botón verde usará tu tienda principal o te enviará al perfil para elegir."
        options={GREEN_BUTTON_ACTIONS}
        value={action}
        onChange={(chosen) => saveGreenButtonAction(userId, chosen)}
      />
    </div>
  )
}
