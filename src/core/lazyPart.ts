import { type ComponentType, lazy } from 'react'
import { loadCode } from './loadCode'

/** A screen or dialog whose code loads when it is first shown. */
export const lazyPart = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await loadCode(load) }))
