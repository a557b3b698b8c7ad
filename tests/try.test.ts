/*
 * Runs the trial script as a child process, pipes six commands into its standard input and checks
 * the answers that it prints.
 */
import { execFile } from 'node:child_process'
import { expect, test } from '@playwright/test'

test('the trial site obeys lines from a pipe', async () => {
  const lines = [
    'maria phone',
    'maria open /store/la-espiga',
    'maria tap "Agregar Golfeado" twice 600',
    'everybody later 3 days',
    'maria see "Golfeado en el carrito"',
    'maria tap "Nada"',
  ]
  const answers = await new Promise<string>((resolve, reject) => {
    const site = execFile('npx', ['tsx', 'scripts/try.ts'], (error, text) =>
      error ? reject(error) : resolve(text),
    )
    // `end` also closes the pipe. `execFile` calls back only once the process has exited.
    site.stdin!.end(lines.join('\n'))
  })
  expect(answers).toContain('status "Golfeado en el carrito": "2"')
  expect(answers).toMatch(/nothing is called "Nada"\. There is: .*button "Mi Bolso \(2\)"/)
})
