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
  build: { target: 'es2022' },
  test: { include: ['src/**/*.test.ts', 'backend/**/*.test.ts'] },
})
