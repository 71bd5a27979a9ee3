#include "ui/events/ActiveEventDetailsPanel.h"

#include "assets/AssetCacher.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/events/ActiveEventEntry.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/LiveEvents.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventDetailsPanel) {
  QORV_FIELDS(m_panelsParent, m_mapEventPanelTID, m_thermometerPanelTID, m_freeArtifactRemovalPanelTID,
              m_meteorMeltdownPanelTID, m_segmentedLeaderboardPanelTID, m_tieredSpenderPanelTID);
}

LogSubSystem& ActiveEventDetailsPanel::SubSys = LogSubSystem::Create("ActiveEventDetailsPanel", LogLevel::All);

ActiveEventDetailsPanel::ActiveEventDetailsPanel() = default;
ActiveEventDetailsPanel::~ActiveEventDetailsPanel() = default;

using ComponentType = QorvEventComponentData::ComponentType;

void ActiveEventDetailsPanel::Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) {
  if (!a_eventInstance) return Clear();
  const int32_t panel = FindPanel(*a_eventInstance);
  if (panel != 0) {
    Clear();
    m_currentView = AssetCacher::Get().InstantiateComponent<ActiveEventEntry>(panel, m_panelsParent.Get());
  }
  if (m_currentView) m_currentView->Init(std::move(a_eventInstance), a_parentUI);
}

// Returns the template id of the panel for the event; 0 if there is none.
int32_t ActiveEventDetailsPanel::FindPanel(const QorvEventInstance& a_event) const {
  const QorvEventComponentData* first = LiveEvents::FirstPart(a_event);
  switch (first ? first->m_componentType : ComponentType::None) {
    case ComponentType::Thermometer: {
      const auto* part = LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, a_event, first->m_componentID);
      const auto* bar = part && part->m_progressBarInstance ? part->m_progressBarInstance->Template() : nullptr;
      if (!bar) return 0;
      return bar->m_activities.size() > 1 ? m_thermometerPanelTID : m_tieredSpenderPanelTID;
    }
    case ComponentType::Map:
      return m_mapEventPanelTID;
    case ComponentType::Market:
      return m_meteorMeltdownPanelTID;
    case ComponentType::PriceChange:
      return m_freeArtifactRemovalPanelTID;
    case ComponentType::Leaderboard:
      return m_segmentedLeaderboardPanelTID;
    default:
      return 0;
  }
}

void ActiveEventDetailsPanel::Clear() {
  if (m_currentView) Destroy(&m_currentView->Owner());
  m_currentView = nullptr;
}

ActiveEventEntry* ActiveEventDetailsPanel::CurrentView() const {
  return m_currentView.Get();
}
QorvEventMarketComponentInstance* ActiveEventDetailsPanel::MarketComponentInstance() const {
  return m_currentView ? m_currentView->MarketComponentInstance() : nullptr;
}

}  // namespace qorv
