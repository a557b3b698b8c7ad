import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { DOWNLOAD_SKY, startStarField } from '../sky/starField'
import { all, one } from './elements'
import { startPlanets } from './planets'

// The script of `/home`. The page's entrance is animated by its style sheet and doesn't wait for
// this file.

one('#android-download').setAttribute('href', `${window.location.origin}/app/download/android`)
if (!/android/i.test(navigator.userAgent)) {
  one('#download-hint').textContent =
    'Si estás en Android, la descarga comenzará al tocar el botón.'
}

startStarField(one('#parallax-bg'), DOWNLOAD_SKY)
if (!prefersNoMotion()) startPlanets(all('.body'), one('#planet-ring'))
