interface Window {
  /** Only in the build for the browser tests. */
  mainStack?: import('@/js/common/pageStack').PageStack
  /** Put there by the browser tests. */
  pretendDevice?: import('@/js/device/pretend').PretendDevice
}
