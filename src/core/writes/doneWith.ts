/**
 * A success that names its row, so that a press in the wrong one is noticed: "Pedido completado:
 * #21, María Pérez".
 */
export function doneWith(
  done: string,
  ...about: (string | number | null | undefined | false)[]
): string {
  const named = about.filter(Boolean).join(', ')
  return named ? `${done}${/[.!]$/.test(done) ? '' : ':'} ${named}` : done
}
