export const RouteSeo = () => null
