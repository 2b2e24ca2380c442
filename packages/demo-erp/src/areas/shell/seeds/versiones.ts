import type { ConfiguracionDistribucionAPP } from '@tillora/common/distribucion'

/** Published only on request, since the app then reminds of it on every page. */
export const VERSION_NUEVA: ConfiguracionDistribucionAPP = {
  VersionApp: { Major: 3, Minor: 1, Revision: 0 },
  RutaDescarga: 'files/updates/tillora-3.1.0.apk',
}
