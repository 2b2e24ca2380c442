interface Window {
  /** Put there by the browser tests. */
  pretendDevice?: import('@/js/device/pretend').PretendDevice
}

declare module 'virtual:texts-and-icons/*' {
  const named: {
    texts: Record<string, import('@/js/i18n/catalogue').Messages>
    icons: Record<string, string>
  }
  export default named
}
