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
  // True while the shop is open or its queue is active, because another purchase may wait for the answer.
  bool CanShowPendingPurchase() const override;
  void BuildCategories() override;  // updates the offers and shows new ones
  void LoadSkuTemplateIDs() override;
  void OnStoreOpened() override;
};

}  // namespace qorv
