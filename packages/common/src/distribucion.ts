/** A published version of the app. */
export interface ConfiguracionDistribucionAPP {
  VersionApp: { Major: number; Minor: number; Revision: number }
  /** Below the server's address. */
  RutaDescarga: string
}

export const versionText = ({ VersionApp: { Major, Minor, Revision } }: ConfiguracionDistribucionAPP) =>
  `${Major}.${Minor}.${Revision}`

/** What the ERP answers when the customer has no logo. */
export const EMPTY_LOGO = 'data:image/jpeg;base64,'
