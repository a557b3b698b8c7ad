/*
 * Narrows FileButton to images and gives it an icon, which a caller's props can replace.
 */
import { ImagePlus } from 'lucide-react'
import type { ComponentProps } from 'react'
import { FileButton } from '@/ui/fields/FileButton'

export const ImageButton = (props: Omit<ComponentProps<typeof FileButton>, 'accept'>) => (
  <FileButton accept="image/*" icon={<ImagePlus />} {...props} />
)
