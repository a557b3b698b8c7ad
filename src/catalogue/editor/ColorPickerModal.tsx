/*
 * Lets the user pick a colour by typing a hex code or pressing a swatch, and hands it to the
 * caller on confirmation. The text being typed and the last valid colour are separate states: both
 * inputs go through `enter`, which updates the text at once and the colour when the text is a full
 * code. The preview therefore never shows a half-typed code.
 */
import { Palette } from 'lucide-react'
import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

/**
 * The codes are in capitals because the pressed swatch is found by exact comparison with the
 * chosen colour. One code occurs twice, so the buttons are keyed by place and not by code.
 */
const SWATCHES = `
  #FF0000 #00FF00 #0000FF #FFFF00 #FF00FF #00FFFF
  #FF6B6B #4ECDC4 #45B7D1 #96CEB4 #FFEAA7 #DDA0DD
  #F4A460 #98D8C8 #FDA7DF #F7DC6F #BB8FCE #85C1E2
  #F8B739 #52B788 #E76F51 #8E44AD #3498DB #E74C3C
  #1ABC9C #F39C12 #D35400 #C0392B #27AE60 #2980B9
  #8E44AD #2C3E50 #7F8C8D #BDC3C7 #ECF0F1 #FFFFFF`
  .trim()
  .split(/\s+/)

/**
 * Takes "#" and exactly six hex digits in capitals; "#FFF" and "#ff0000" fail. The text field
 * converts what is typed to capitals before it gets here.
 */
const isColour = (code: string) => /^#[\dA-F]{6}$/.test(code)

/** Chooses a colour as "#RRGGBB", and remembers it for the next time. */
export function ColorPickerModal({
  isOpen,
  onClose,
  onColorSelect,
  initialColor = '#FF0000',
}: DialogControl & { onColorSelect: (colour: string) => void; initialColor?: string }) {
  // `initialColor` is read on mounting alone; a later change of the prop doesn't alter the choice.
  const [colour, setColour] = useState(initialColor)
  const [code, setCode] = useState(initialColor)
  // Typing "#00FF0" after "#FF0000" leaves the red preview in place, shows the format error and
  // disables the confirm button. The next "0" completes the code and turns the preview green.
  const enter = (next: string) => {
    setCode(next)
    if (isColour(next)) setColour(next)
  }
  // The button is disabled unless `code` is valid, so `colour` equals the text on screen when this
  // runs.
  const choose = () => {
    onColorSelect(colour)
    onClose()
  }
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={
        <span className="flex items-center gap-2">
          <Palette className="size-5 text-accent" />
          Seleccionar Color
        </span>
      }
    >
      <div className="grid grid-cols-2 gap-3 text-note">
        <div className="grid content-start gap-1.5">
          <span className="font-medium text-soft">Vista previa</span>
          <div className="flex items-center gap-3">
            <span
              className="size-12 shrink-0 rounded-field ring ring-line"
              style={{ background: colour }}
            />
            <div className="text-soft">
              <div className="font-mono font-bold text-ink">{colour}</div>
              Color seleccionado
            </div>
          </div>
        </div>
        <TextField
          label="Código HEX"
          placeholder="#FF0000"
          maxLength={7}
          value={code}
          onChange={(text) => enter(text.toUpperCase())}
          error={code && !isColour(code) ? 'Formato inválido. Usa #RRGGBB (ej: #FF0000)' : null}
          end={
            <span
              className="mr-1.5 size-6 rounded-md ring ring-line"
              style={{ background: isColour(code) ? code : 'none' }}
            />
          }
        />
      </div>
      <p className="pt-4 pb-2 text-note font-medium text-soft">Colores populares</p>
      <div className="grid grid-cols-6 gap-2 pb-1">
        {SWATCHES.map((swatch, place) => (
          <button
            key={place}
            type="button"
            title={swatch}
            aria-label={swatch}
            aria-pressed={swatch === colour}
            onClick={() => enter(swatch)}
            style={{ background: swatch }}
            className="h-11 rounded-field ring ring-line ring-offset-panel aria-pressed:ring-2 aria-pressed:ring-accent aria-pressed:ring-offset-2"
          />
        ))}
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button disabled={!isColour(code)} onClick={choose}>
          Seleccionar Color
        </Button>
      </DialogActions>
    </Dialog>
  )
}
