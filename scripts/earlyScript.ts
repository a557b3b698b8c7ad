import type { Plugin, Rolldown } from 'vite'
import { plainScript } from './plainScript.ts'

const PLACE = /<!-- askEarly.*?-->/
/** Finds the modules that the script names, as imports do: "@/shell/MainLobby". */
const MODULE_NAME = /(?<=["'`])@\/[\w/]+/g

/** The files of a module and its imports, without those that every page loads anyway. */
function filesOf(module: string, bundle: Rolldown.OutputBundle, html: string): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const source = `/src/${module.slice(2)}.tsx`
  const own = chunks.find(({ moduleIds }) =>
    moduleIds.some((id) => id.replaceAll('\\', '/').endsWith(source)),
  )
  if (!own) throw new Error(`A first screen names ${module}, which is not in the build`)
  const files = new Set([own.fileName])
  for (const file of files) {
    for (const imported of chunks.find(({ fileName }) => fileName === file)?.imports ?? []) {
      files.add(imported)
    }
  }
  return [...files].filter((file) => !html.includes(file)).map((file) => `/${file}`)
}

/** Writes `askEarly` into the built `index.html`, with the names of the files that it loads. */
export const earlyScript = (): Plugin => ({
  name: 'early-script',
  async transformIndexHtml(html, { bundle }) {
    if (!bundle) return html
    const code = await plainScript('src/app/early/askEarly.ts')
    const modules = code.match(MODULE_NAME) ?? []
    const files = Object.fromEntries(modules.map((name) => [name, filesOf(name, bundle, html)]))
    const script = `<script>{const FILES_OF=${JSON.stringify(files)};${code}}</script>`
    return html.replace(PLACE, () => script)
  },
})
