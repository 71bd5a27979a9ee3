// A card of the shop with its price.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class QorvStoreItem;
class ResourceShowerSettings;
class SceneObject;

class ShopItemEntry final : public Component {
  QORV_TYPE(ShopItemEntry, Component)
 public:
  static Event<> OnTokenPurchased;  // after each try

  const QorvStoreItem* StoreItem() const;        // that it shows; may be none
  const SceneObject* ResourceEmitPoint() const;  // where bought money flies off
  ResourceShowerSettings* ShowerSettings() const;

  // Of prices in gold, dust and TP; all others are somebody else's business.
  static bool CanAffordItem(const QorvStoreItem& a_item);

  ShopItemEntry();
  ~ShopItemEntry() override;

 private:
  Ref<QorvStoreItem> m_item;
  Ref<SceneObject> m_resourceEmitPoint;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
};

}  // namespace qorv
