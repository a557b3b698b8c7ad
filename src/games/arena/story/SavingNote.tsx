/** Says in a victory's panel that the result is being sent. */
export const SavingNote = () => (
  <p role="status" className="text-soft">
    Guardando tu resultado... Puedes continuar mientras tanto.
  </p>
)
