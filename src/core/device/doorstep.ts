import { isInSocialApp } from '@/core/inApp'

// The page can't undo a Back that leads to another site, and Instagram closes its browser then. So
// the first page gets an extra step before it, by a press: browsers skip steps without one.
let isFirstPress = true

function layDoorstep({ isTrusted }: Event): void {
  const { history } = window
  if (!isTrusted || !history.state) return
  const { state } = history
  const leadsOut = history.length > 1 || isInSocialApp()
  // Back from the other site leads to that added step itself.
  const isDue = state.isDoorstep || (isFirstPress && !state.idx && leadsOut)
  isFirstPress = false
  if (!isDue) return
  history.replaceState({ ...state, isDoorstep: true }, '')
  history.pushState({ ...state, idx: 1, isDoorstep: false }, '', window.location.href)
}

window.addEventListener('click', layDoorstep, true)
