import { isInSocialApp } from '@/core/inApp'

// Back to another site can't be taken back, and Instagram closes its small browser there: so the first
// page gets a step of its own before it. By a press, since browsers skip steps that nobody asked for.
let isFirstPress = true

function layDoorstep({ isTrusted }: Event): void {
  const { history } = window
  if (!isTrusted || !history.state) return
  const { state } = history
  const leadsOut = history.length > 1 || isInSocialApp()
  // Whoever comes back from the other site stands on the doorstep itself.
  const isDue = state.isDoorstep || (isFirstPress && !state.idx && leadsOut)
  isFirstPress = false
  if (!isDue) return
  history.replaceState({ ...state, isDoorstep: true }, '')
  history.pushState({ ...state, idx: 1, isDoorstep: false }, '', window.location.href)
}

window.addEventListener('click', layDoorstep, true)
