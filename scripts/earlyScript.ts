import type { Plugin } from 'vite'
import { plainScript } from './plainScript.ts'

const PLACE = /<!-- askEarly.*?-->/

/** Writes `askEarly` into the built `index.html`. */
export const earlyScript = (): Plugin => ({
  name: 'early-script',
  async transformIndexHtml(html, { bundle }) {
    if (!bundle) return html
    const code = await plainScript('src/app/early/askEarly.ts')
    return html.replace(PLACE, () => `<script>${code}</script>`)
  },
})
