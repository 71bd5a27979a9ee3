#include "ui/events/ActiveEventDetailsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventDetailsPanel) {
  type.Add("m_panelsParent", &Self::m_panelsParent);
  type.Add("m_mapEventPanelTID", &Self::m_mapEventPanelTID);
  type.Add("m_thermometerPanelTID", &Self::m_thermometerPanelTID);
  type.Add("m_freeArtifactRemovalPanelTID", &Self::m_freeArtifactRemovalPanelTID);
  type.Add("m_meteorMeltdownPanelTID", &Self::m_meteorMeltdownPanelTID);
  type.Add("m_segmentedLeaderboardPanelTID", &Self::m_segmentedLeaderboardPanelTID);
  type.Add("m_tieredSpenderPanelTID", &Self::m_tieredSpenderPanelTID);
}

LogSubSystem& ActiveEventDetailsPanel::SubSys = LogSubSystem::Create("ActiveEventDetailsPanel", LogLevel::All);

ActiveEventDetailsPanel::ActiveEventDetailsPanel() = default;
ActiveEventDetailsPanel::~ActiveEventDetailsPanel() = default;

void ActiveEventDetailsPanel::Init(Ref<QorvEventInstance> /*a_eventInstance*/, ActiveEventsUI* /*a_parentUI*/) {
  NotBuilt("ActiveEventDetailsPanel::Init");
}
void ActiveEventDetailsPanel::Clear() {
  NotBuilt("ActiveEventDetailsPanel::Clear");
}

ActiveEventEntry* ActiveEventDetailsPanel::CurrentView() const {
  return m_currentView.Get();
}
QorvEventMarketComponentInstance* ActiveEventDetailsPanel::MarketComponentInstance() const {
  return m_currentView ? m_currentView->MarketComponentInstance() : nullptr;
}

}  // namespace qorv
