#include "ui/events/EventMarketSectionView.h"

#include "assets/AssetCacher.h"
#include "foundation/types/Describe.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMarketItemEntry.h"

namespace qorv {

QORV_DESCRIBE(EventMarketSectionView) {
  QORV_FIELDS(m_marketItemParent, m_marketItemTID);
}

EventMarketSectionView::EventMarketSectionView() = default;
EventMarketSectionView::~EventMarketSectionView() = default;

void EventMarketSectionView::Init(ActiveEventsUI* a_parentUI) {
  m_activeEventsUI = a_parentUI;
}

void EventMarketSectionView::ShowItemTemplate(bool a_value) {
  a_value ? CreateMarketItem() : DestroyMarketItem();
}
void EventMarketSectionView::CreateMarketItem() {
  if (m_currentItem) return;
  m_currentItem =
      AssetCacher::Get().InstantiateComponent<EventMarketItemEntry>(m_marketItemTID, m_marketItemParent.Get());
  if (m_currentItem) m_currentItem->Init(m_activeEventsUI.Get());
}
void EventMarketSectionView::DestroyMarketItem() {
  if (m_currentItem) Destroy(&m_currentItem->Owner());
  m_currentItem = nullptr;
}

}  // namespace qorv
