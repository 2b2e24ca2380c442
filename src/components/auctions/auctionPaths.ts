/**
 * Holds the paths of the auction screens for whoever navigates to them.
 */
export const AUCTION_PATHS = {
  venta: '/alhondiga/auctions/frmAuctions',
  listin: '/alhondiga/auctions/frmAuctionsOperations',
  orderLines: '/alhondiga/auctions/frmAuctionsSalesOrderLine',
  newOrderLine: '/alhondiga/auctions/frmAuctionsSalesOrderNewLine',
}
