import { readFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { compile, optimize } from '@tailwindcss/node'
import type { Plugin } from 'vite'

const THEME = fileURLToPath(new URL('../src/ui/theme.css', import.meta.url))
const STYLE_SHEET = /<link rel="stylesheet"[^>]*>/
const FONT_ADDRESS = /url\([^)]*figtree[^)]*\)/

/** The theme, with only the classes that a page uses. */
async function stylesFor(html: string): Promise<string> {
  const classes = [...html.matchAll(/class="([^"]*)"/g)].flatMap(([, names]) => names!.split(/\s+/))
  const theme = await compile(await readFile(THEME, 'utf8'), {
    base: dirname(THEME),
    onDependency() {},
  })
  return optimize(theme.build(classes), { minify: true }).code
}

/**
 * Writes the styles of the landing page's first view into `index.html`, and moves the style sheet
 * to the page's end: in the head it would delay the first paint.
 */
export const firstViewStyles = (): Plugin => ({
  name: 'first-view-styles',
  async transformIndexHtml(html, { bundle }) {
    const [sheet] = STYLE_SHEET.exec(html) ?? []
    if (!bundle || !sheet) return html
    const font = Object.keys(bundle).find((file) => /figtree.*\.woff2$/.test(file))
    const styles = (await stylesFor(html)).replace(FONT_ADDRESS, `url(/${font})`)
    return html
      .replace(sheet, () => `<style>${styles}</style>`)
      .replace('</body>', () => `${sheet}</body>`)
  },
})
