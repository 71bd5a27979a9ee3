// A card of the shop with its price.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class QorvStoreItem;

class ShopItemEntry final : public Component {
  QORV_TYPE(ShopItemEntry, Component)
 public:
  static Event<> OnTokenPurchased;  // after each try

  // Of prices in gold, dust and TP; all others are somebody else's business.
  static bool CanAffordItem(const QorvStoreItem& a_item);
};

}  // namespace qorv
