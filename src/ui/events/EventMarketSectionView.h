// One of the four sections of an event's shop. Contains the items of one tier.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class ActiveEventsUI;
class EventMarketItemEntry;

class EventMarketSectionView final : public Component {
  QORV_TYPE(EventMarketSectionView, Component)
 public:
  EventMarketSectionView();
  ~EventMarketSectionView() override;

  void Init(ActiveEventsUI* a_parentUI);
  SceneObject* MarketItemParent() const { return m_marketItemParent.Get(); }
  int32_t MarketItemTID() const { return m_marketItemTID; }

  // Creates or removes an empty item, which is there while the shop is being filled.
  void ShowItemTemplate(bool a_value);
  void CreateMarketItem();
  void DestroyMarketItem();

 private:
  // Set by the .tree file.
  Ref<SceneObject> m_marketItemParent;
  int32_t m_marketItemTID = 0;

  Ref<EventMarketItemEntry> m_currentItem;
  Ref<ActiveEventsUI> m_activeEventsUI;
};

}  // namespace qorv
