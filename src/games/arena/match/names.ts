/** For example "Nova Blade" for "nova_blade". */
export const shownName = (key: string | null | undefined): string =>
  (key ?? '')
    .split('_')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
