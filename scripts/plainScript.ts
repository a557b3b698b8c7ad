import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const inProject = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url))

export const alias = { '@': inProject('src') }

/** A module and all its imports as one plain script, for places that accept no modules. */
export async function plainScript(entry: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias },
    build: {
      target: 'es2022',
      write: false,
      lib: { entry: inProject(entry), formats: ['iife'], name: 'script' },
    },
  })
  const [bundled] = [result].flat()
  if (!bundled || !('output' in bundled)) throw new Error(`${entry} gave no script`)
  return bundled.output[0].code
}
