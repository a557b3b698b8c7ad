import { PASSWORD, PEOPLE } from '../backend/server/people.ts'

export const PORT = Number(process.env.PORT ?? 3000)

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
  const command = process.env.npm_lifecycle_event === 'dev' ? 'npm run dev' : 'npm start'
  console.error(`El puerto ${PORT} está ocupado. Prueba con otro: PORT=${PORT + 1} ${command}`)
  process.exit(1)
}
