import { PASSWORD, PEOPLE } from '../backend/server/people.ts'

/** The port, 3000 by default: `npm start 3001` sets another one. */
export const PORT = Number(process.argv[2] ?? process.env.PORT ?? 3000)

/** Tells a newcomer where the site is, and as whom to sign in. */
export function sayWelcome(): void {
  const accounts = Object.entries(PEOPLE).map(
    ([username, { name, is }]) => `  ${username.padEnd(10)}${name} (${is})`,
  )
  console.log(
    [
      '',
      `TarvoQOR: http://localhost:${PORT}`,
      '',
      `Cuentas de prueba, todas con la contraseña "${PASSWORD}":`,
      ...accounts,
      '',
    ].join('\n'),
  )
}

/** Says what to do about a taken port, in place of a stack trace. */
export function sayPortIsTaken(error: NodeJS.ErrnoException): never {
  if (error.code !== 'EADDRINUSE') throw error
  const { npm_lifecycle_event: script = 'start' } = process.env
  console.error(`El puerto ${PORT} está ocupado. Prueba con otro: npm run ${script} ${PORT + 1}`)
  process.exit(1)
}
