/** Whether an address asks for "Mis Datos" at "Contacto": see `paths.myContact`. */
export const leadsToContact = (search: string): boolean =>
  new URLSearchParams(search).get('open') === 'contact'
