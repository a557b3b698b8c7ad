import { ComingSection } from '../shared/ComingSection'

export const AdminChangelogPage = () => <ComingSection title="Changelog del sistema" />
