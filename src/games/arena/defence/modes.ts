/**
 * A closed set of strings, so a misspelt mode doesn't compile.
 */
export type DefenderMode = 'menu' | 'solo' | 'planet' | 'ranking' | 'lab' | 'glosario'
