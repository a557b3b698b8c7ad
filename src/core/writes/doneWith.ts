/**
 * A success that names what it was about, "Pedido completado: #21, María Pérez": whoever has pressed in
 * the wrong row learns of it at once.
 */
export function doneWith(
  done: string,
  ...about: (string | number | null | undefined | false)[]
): string {
  const named = about.filter(Boolean).join(', ')
  return named ? `${done}${/[.!]$/.test(done) ? '' : ':'} ${named}` : done
}
