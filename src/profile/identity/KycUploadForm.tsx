/*
 * Draws the three picture pickers and the send button. It keeps no state: what was picked, what is
 * being read and whether the upload runs all come from `submission`. A picked file goes to
 * `submission.pick`, which checks it and stores it, and the next render shows it as the preview.
 */
import { Camera, IdCard, Send } from 'lucide-react'
import { Button } from '@/ui/Button'
import { FilePicker } from '@/ui/fields/FilePicker'
import { Spinner } from '@/ui/Spinner'
import type { Submission } from './useSubmission'

/**
 * On phones 'environment' asks for the rear camera, to photograph the card.
 */
const CARD = {
  camera: 'environment',
  prompt: 'Toca para subir o tomar foto',
  Icon: IdCard,
} as const
/**
 * 'user' asks for the front camera, for the selfie.
 */
const FACE = { camera: 'user', prompt: 'Toca para tomar selfie', Icon: Camera } as const
/**
 * Each `paper` is both the key into `pictures` and the name given to `pick`, so it must be a field
 * of the upload. `as const` keeps these names as literal types, which lets the compiler check
 * that.
 */
const PICKERS = [
  { paper: 'documentFront', label: 'Cédula (frontal)', alt: 'Frontal', ...CARD },
  { paper: 'documentBack', label: 'Cédula (reverso) — opcional', alt: 'Reverso', ...CARD },
  { paper: 'selfie', label: 'Selfie con tu rostro', alt: 'Selfie', ...FACE },
] as const

export function KycUploadForm({ submission }: { submission: Submission }) {
  // `beingRead` is tested before `pictures`, so replacing a picture shows the spinner and not the
  // old picture. It also disables that one picker, so the same paper isn't read twice at once,
  // while the others stay usable.
  const { pictures, beingRead, isSubmitting } = submission
  return (
    <>
      <div className="grid gap-3 sm:grid-cols-3">
        {PICKERS.map(({ paper, label, alt, camera, prompt, Icon }) => (
          <FilePicker
            key={paper}
            label={label}
            hint={!pictures[paper] && prompt}
            accept="image/*"
            camera={camera}
            disabled={isSubmitting || beingRead.includes(paper)}
            preview={
              beingRead.includes(paper) ? (
                <Spinner className="size-6 text-accent" />
              ) : pictures[paper] ? (
                <img src={pictures[paper]} alt={alt} className="max-h-36 rounded-field" />
              ) : (
                <Icon className="size-6 text-faint" />
              )
            }
            onPick={([file]) => void submission.pick(paper, file!)}
          />
        ))}
      </div>
      <Button
        icon={<Send />}
        isBusy={isSubmitting}
        disabled={!submission.canSubmit}
        onClick={submission.submit}
      >
        {isSubmitting ? 'Enviando...' : 'Enviar documentos para revisión'}
      </Button>
    </>
  )
}
