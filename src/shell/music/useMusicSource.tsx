import { useRef, useState } from 'react'
import type { MusicDeck } from './MusicDeck'
import {
  type MusicSource,
  type PickMode,
  readPickMode,
  readSource,
  savePickMode,
  saveSource,
} from './preferences'
import { tracksFromFiles } from './tracks'

/** Telegram's browser and some of Android's can pick only single files. */
export const canPickFolders =
  typeof HTMLInputElement !== 'undefined' && 'webkitdirectory' in HTMLInputElement.prototype

export type SourceChoice = ReturnType<typeof useMusicSource>

/** The source that the user has chosen: the platform's list, or files on the device. */
export function useMusicSource(deck: MusicDeck) {
  const [preferred, setPreferred] = useState(readSource)
  const [pickMode, setPickMode] = useState(readPickMode)
  const input = useRef<HTMLInputElement>(null)

  const pick = (mode: PickMode) => {
    savePickMode(mode)
    setPickMode(mode)
    const picker = input.current!
    // Emptied, so that the same files can be picked again.
    picker.value = ''
    picker.webkitdirectory = mode === 'folder' && canPickFolders
    picker.multiple = mode === 'folder'
    picker.click()
  }

  const choose = (source: MusicSource) => {
    saveSource(source)
    setPreferred(source)
    if (source === 'app') {
      void deck.playPlatformList()
    } else {
      // The old music plays on until files are picked.
      deck.resumeIfPaused()
      pick(pickMode)
    }
  }

  const fileInput = (
    <input
      ref={input}
      type="file"
      accept="audio/*"
      hidden
      onChange={({ target }) => deck.playList(tracksFromFiles([...(target.files ?? [])]), 'local')}
    />
  )

  return { preferred, pickMode, pick, choose, fileInput }
}
