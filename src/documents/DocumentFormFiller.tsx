import { Suspense } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { lazyPart } from '@/core/screens/lazyPart'
import { Dialog } from '@/ui/overlays/Dialog'
import { PageSpinner } from '@/ui/Spinner'
import { StorefrontSheet } from './form/StorefrontSheet'
import type { SheetProps } from './form/useAnswers'

// Loaded apart: it brings the sanitiser, which buyers don't need.
const DirectSheet = lazyPart(() => import('./form/DirectSheet').then((m) => m.DirectSheet))

export interface DocumentFormFillerProps extends SheetProps {
  isOpen: boolean
  productName?: string
  /**
   * "direct" makes the document at once. "storefront" returns the answers to the caller, and the
   * store makes the document after it was paid.
   */
  mode?: 'direct' | 'storefront'
}

/** Asks the questions of a document. Each opening begins with the earlier answers. */
export function DocumentFormFiller({
  isOpen,
  productName,
  mode = 'direct',
  ...sheet
}: DocumentFormFillerProps) {
  const { id, name } = sheet.template
  const Sheet = mode === 'direct' ? DirectSheet : StorefrontSheet
  return (
    <Dialog
      isOpen={isOpen}
      title={name || 'Documento'}
      note={productName && `Para: ${productName}`}
      width={mode === 'direct' ? 'wide' : 'normal'}
      onClose={sheet.onClose}
    >
      <SignInOnTheSpot />
      <Suspense fallback={<PageSpinner />}>
        <Sheet key={id} {...sheet} />
      </Suspense>
    </Dialog>
  )
}
