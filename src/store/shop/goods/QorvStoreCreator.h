// Base class for goods that are granted by the game server: safes, crystal packs and boosters. They are either granted
// immediately, or stored and collected from the mailbox.
#pragma once

#include "net/QVServiceClient.h"
#include "store/purchases/Creator.h"

namespace qorv {

class QorvStoreCreator : public Creator {
  QORV_TYPE(QorvStoreCreator, Creator)
 public:
  enum class ValidateStatus : int32_t { OK, Warning, Error };

  int32_t TID() const { return m_tid; }
  void SetTID(int32_t a_tid) { m_tid = a_tid; }
  const std::string& BundleSKU() const { return m_bundleSKU; }
  void SetBundleSKU(std::string a_sku) { m_bundleSKU = std::move(a_sku); }
  const std::string& ProductSKU() const { return Name(); }
  void SetProductSKU(std::string a_sku) { SetName(std::move(a_sku)); }
  bool OpenImmediate() const { return m_openImmediate; }
  void SetOpenImmediate(bool a_openImmediate) { m_openImmediate = a_openImmediate; }
  bool FreeInDMOffers() const { return m_freeInDMOffers; }
  void SetFreeInDMOffers(bool a_isFree) { m_freeInDMOffers = a_isFree; }

  uint32_t ID() const override { return static_cast<uint32_t>(m_tid); }
  bool UsesServer() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override {
    return m_openImmediate ? CreateProductImmediate(a_params) : CreateProductDelayed(a_params);
  }
  virtual Ref<Object> CreateProductImmediate(const StoreCreateParams& a_params) = 0;
  virtual Ref<Object> CreateProductDelayed(const StoreCreateParams& a_params) = 0;
  virtual ValidateStatus Validate() const;

  // Returns true if the response is valid and successful.
  static bool HandleErrorResponse(const QVServiceClient::ServiceResponse* a_response);

 protected:
  QorvStoreCreator() = default;
  explicit QorvStoreCreator(PurchaseType a_type);

  int32_t m_tid = 0;  // identifies the goods in the ledger; a hash of the SKU
  std::string m_bundleSKU;
  bool m_openImmediate = true;
  bool m_freeInDMOffers = false;
};
QORV_ENUM(QorvStoreCreator::ValidateStatus)

}  // namespace qorv
