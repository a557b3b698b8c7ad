import { Button } from '@/ui/Button'

/** Asks a user who has just got a new, empty account by Telegram whether they already have another. */
export const SecondAccount = ({
  username,
  onReturn,
  onStay,
}: {
  username: string
  onReturn: () => void
  onStay: () => void
}) => (
  <div className="grid gap-4">
    <h2 className="text-title">¿Ya tenías cuenta?</h2>
    <p className="text-soft">
      Con tu Telegram se creó una cuenta nueva, <b className="text-ink">@{username}</b>. Si ya
      usabas TarvoQOR, entra en la de siempre y vincula allí tu Telegram: la nueva no la necesitas.
    </p>
    <Button onClick={onReturn}>Entrar en mi cuenta de siempre</Button>
    <Button look="quiet" onClick={onStay}>
      Es mi primera vez
    </Button>
  </div>
)
