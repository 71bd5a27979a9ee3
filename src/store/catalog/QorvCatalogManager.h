// The game's catalog manager.
#pragma once

#include "store/catalog/CatalogManager.h"

namespace qorv {

class QorvCatalogManager final : public CatalogManager {
  QORV_TYPE(QorvCatalogManager, CatalogManager)
};

}  // namespace qorv
