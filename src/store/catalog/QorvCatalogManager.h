// The CatalogManager of the game.
#pragma once

#include "store/catalog/CatalogManager.h"

namespace qorv {

class QorvCatalogManager final : public CatalogManager {
  QORV_TYPE(QorvCatalogManager, CatalogManager)
 public:
  void OnCreated() override;
  void OnStarted() override;

 protected:
  bool CanShowPendingPurchase() const override;  // true while the shop is open or another purchase waits for the answer
  void BuildCategories() override;               // also shows new offers
  void LoadSkuTemplateIDs() override;
  void OnStoreOpened() override;
};

}  // namespace qorv
