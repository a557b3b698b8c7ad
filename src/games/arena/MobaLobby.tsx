import { UnbuiltScreen } from '@/app/UnbuiltScreen'

/** Still to come. */
export const MobaLobby = UnbuiltScreen
