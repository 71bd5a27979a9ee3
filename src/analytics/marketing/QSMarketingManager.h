// The game's marketing manager.
#pragma once

#include "analytics/marketing/MarketingManager.h"

namespace qorv {

class QSMarketingManager final : public MarketingManager {
  QORV_TYPE(QSMarketingManager, MarketingManager)
 public:
  static QSMarketingManager* Instance();
  void UpdateCatalog();  // and show new offers
};

}  // namespace qorv
