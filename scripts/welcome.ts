import { PASSWORD, PEOPLE } from '../backend/server/people.ts'

/** `npm start 3001` takes another. */
export const PORT = Number(process.argv[2] ?? process.env.PORT ?? 3000)

/** Tells a newcomer where to look and who to be. */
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

/** What to do about it, in place of a stack trace. */
export function sayPortIsTaken(error: NodeJS.ErrnoException): never {
  if (error.code !== 'EADDRINUSE') throw error
  const { npm_lifecycle_event: script = 'start' } = process.env
  console.error(`El puerto ${PORT} está ocupado. Prueba con otro: npm run ${script} ${PORT + 1}`)
  process.exit(1)
}
