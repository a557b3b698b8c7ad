/** "nova_blade" as "Nova Blade". */
export const shownName = (key: string | null | undefined): string =>
  (key ?? '')
    .split('_')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
