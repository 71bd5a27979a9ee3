/*
 * Implements the checks shared by goods from the game server, and describes their common fields.
 */
#include "store/shop/goods/QorvStoreCreator.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvStoreCreator::ValidateStatus) {
  type.In<QorvStoreCreator>();
  QORV_MEMBERS(QorvStoreCreator::ValidateStatus, OK, Warning, Error);
}
QORV_DESCRIBE(QorvStoreCreator) {
  QORV_FIELDS(m_tid, m_bundleSKU, m_openImmediate, m_freeInDMOffers);
}

QorvStoreCreator::QorvStoreCreator(PurchaseType a_type) {
  ItemType = New<LedgerItemType>(Name(), a_type);
}

// An id of 0 counts as not set, so an SKU must be hashed before this check can succeed.
QorvStoreCreator::ValidateStatus QorvStoreCreator::Validate() const {
  return m_tid == 0 || Name().empty() ? ValidateStatus::Error : ValidateStatus::OK;
}

// Status 0 means success. A null response gives false.
bool QorvStoreCreator::HandleErrorResponse(const QVServiceClient::ServiceResponse* a_response) {
  return a_response && a_response->StatusCode == 0;
}

}  // namespace qorv
