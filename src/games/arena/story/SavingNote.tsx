/** In a victory's panel, while its result is on its way. */
export const SavingNote = () => (
  <p role="status" className="text-soft">
    Guardando tu resultado... Puedes continuar mientras tanto.
  </p>
)
