import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import type { KycImages, KycStatus, KycUpload } from '../kycRecords'
import { begunPapers } from '../myData/begun'
import { extractText, kycStatusQuery, matchFaces } from './queries'
import { checkKycImage, stageOf } from './rules'

export type Paper = keyof KycUpload
export type Submission = ReturnType<typeof useSubmission>

/** Runs the automatic checks, which save the reviewer time. One that fails can be repeated by its button. */
async function runChecks(stored: KycImages): Promise<void> {
  if (!stored.document_front_url) return
  await extractText(stored).catch((error) => logFailure('OCR auto-run failed:', error))
  if (!stored.selfie_url) return
  await matchFaces(stored).catch((error) => logFailure('Face match auto-run failed:', error))
}

async function submissionInReview() {
  const status = await http.get<KycStatus>('/api/kyc/status')
  return stageOf(status) === 'inProcess' && status.verification
}

/** The pictures of one submission. They are kept until they have arrived, also after a reload. */
export function useSubmission() {
  const queryClient = useQueryClient()
  const [pictures, setPictures] = useState(() => begunPapers().read() ?? {})
  useKeepOnLeaving(() => {
    const isWaiting = document.hidden && Object.keys(pictures).length > 0
    begunPapers().write(isWaiting ? pictures : null)
  }, pictures)
  const [beingRead, setBeingRead] = useState<Paper[]>([])
  const { documentFront, documentBack = null, selfie } = pictures

  const upload = useWrite({
    send: async () => {
      const body = { documentFront, documentBack, selfie }
      const sending = http.post<KycImages | undefined>('/api/kyc/upload', body)
      const stored = (await orFoundInPlace(sending, submissionInReview)) ?? {}
      toast.success('Documentos enviados a revisión')
      await runChecks(stored)
      return stored
    },
    refreshes: [kycStatusQuery.queryKey],
    failure: 'Error al enviar documentos',
    onSuccess: (stored) => {
      setPictures({})
      // Written here, because the next read may fail: then an empty form asks for everything again.
      queryClient.setQueryData(kycStatusQuery.queryKey, (before) => ({
        ...before,
        verification: { ...stored, status: 'in_review' as const },
      }))
    },
  })

  return {
    pictures,
    beingRead,
    pick: async (paper: Paper, file: File) => {
      setBeingRead((papers) => [...papers, paper])
      const { base64, error } = await checkKycImage(file)
      setBeingRead((papers) => papers.filter((other) => other !== paper))
      if (error) toast.error(error)
      else setPictures((held) => ({ ...held, [paper]: base64 }))
    },
    /**
     * Whether pictures are still to be sent. One that is being read counts, because a cheap
     * phone takes seconds for it.
     */
    isUnsent: !upload.isRunning && Object.keys(pictures).length + beingRead.length > 0,
    /** Drops the pictures, except while they are being sent: they may not arrive. */
    forget: () => {
      if (!upload.isRunning) setPictures({})
    },
    canSubmit: Boolean(documentFront && selfie) && beingRead.length === 0,
    isSubmitting: upload.isRunning,
    submit: () => void upload.run(),
  }
}
