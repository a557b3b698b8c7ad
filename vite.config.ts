import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'
import { serviceWorkers } from './scripts/serviceWorkers.ts'

export default defineConfig({
  plugins: [react({ compiler: true }), tailwindcss(), serviceWorkers()],
  resolve: {
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
  },
  build: {
    target: 'es2022',
    rolldownOptions: {
      output: {
        // Small pieces that many screens share travel together: on a phone's network each file of
        // its own costs more than its bytes.
        codeSplitting: {
          groups: [
            {
              name: 'common',
              test: /[\\/](src[\\/](core|ui)|lucide-react)[\\/]/,
              minShareCount: 4,
              maxModuleSize: 5000,
            },
          ],
        },
      },
    },
  },
  test: { include: ['src/**/*.test.ts', 'backend/**/*.test.ts'] },
})
