/*
 * Takes a typed room code and moves the user to the room or raffle that it belongs to. The code
 * and the search flag live in local state, and both the form's submit event and the button run the
 * same search. That search checks the input and the session, asks findRoom for a path and a
 * message, then shows the message and navigates. Whatever findRoom throws ends in showFailure.
 */
import { type FormEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { showFailure } from '@/core/net/failures'
import { useIsHere } from '@/core/screens/useIsHere'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { CodeField } from '@/ui/fields/CodeField'
import { toast } from '@/ui/overlays/toast'
import { findRoom } from './findRoom'

const CODE_LENGTH = 6

/** Opens any room or raffle by its code. */
export function QuickJoin() {
  const { user } = useAuth()
  const navigate = useNavigate()
  const isHere = useIsHere()
  const [code, setCode] = useState('')
  const [isSearching, setIsSearching] = useState(false)

  // Pressing Enter gets here even while the button is disabled, so the length is checked again:
  // with 4 digits typed, a toast appears and no request goes out.
  const search = async () => {
    if (code.length < CODE_LENGTH) return toast.error('Ingresa un código válido de 6 dígitos')
    if (!user) return toast.error('Debes iniciar sesión para unirte a una sala')
    setIsSearching(true)
    try {
      const { path, message } = await findRoom(code)
      // The answer can come after the user has moved on; then neither the toast nor the navigation
      // may happen. The finally block still runs after this return.
      if (!isHere()) return
      toast.success(message)
      void navigate(path)
    } catch (error) {
      showFailure(error, 'Error al buscar sala')
    } finally {
      setIsSearching(false)
    }
  }
  const submit = (event: FormEvent) => {
    // Without this, the browser would submit the form itself and load the page anew.
    event.preventDefault()
    void search()
  }

  return (
    <Card>
      <h2 className="text-section">Unirse Rápido</h2>
      <p className="mt-1 text-soft">
        Ingresa el código de 6 dígitos de cualquier sala para unirte directamente
      </p>
      {/* It has no submit button: if disabled, that would keep Enter from saying what is missing.
       */}
      <form onSubmit={submit} className="mt-4 flex gap-2">
        <CodeField
          label="Código de la sala"
          isLabelHidden
          length={CODE_LENGTH}
          value={code}
          onChange={setCode}
          disabled={isSearching}
          className="flex-1"
        />
        <Button
          isBusy={isSearching}
          disabled={code.length < CODE_LENGTH}
          onClick={() => void search()}
        >
          {isSearching ? 'Buscando...' : 'Buscar'}
        </Button>
      </form>
    </Card>
  )
}
