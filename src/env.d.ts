interface Window {
  /** Put there by the browser tests. */
  pretendDevice?: import('@/js/device/pretend').PretendDevice
}
