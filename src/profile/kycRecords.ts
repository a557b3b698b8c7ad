/** The data that was read from an identity card. */
export interface KycOcrData {
  cedula?: string
  nombres?: string
  apellidos?: string
  fecha_nacimiento?: string
  sexo?: string
  nacionalidad?: string
}

/** The addresses of a submission's pictures. */
export interface KycImages {
  document_front_url?: string | null
  selfie_url?: string | null
}

/** One submission of identity papers, as its owner sees it. */
export interface KycVerification extends KycImages {
  status: 'pending' | 'in_review' | 'verified' | 'rejected'
  ocr_extracted_data?: KycOcrData | null
  /** How similar the selfie and the card's photo are, in percent. */
  face_match_score?: number | string | null
  reviewed_at?: string | null
  rejection_reason?: string | null
}

export interface KycStatus {
  /** 0 or absent if not verified. */
  kyc_level?: number
  /** The latest submission. */
  verification?: KycVerification | null
}

/** The pictures of a submission, as data URLs. */
export interface KycUpload {
  documentFront: string
  documentBack: string | null
  selfie: string
}

export interface FaceMatch {
  match?: boolean
  confidence_score?: number
}
