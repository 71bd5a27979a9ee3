// Shows the details of an event in ActiveEventsUI. Creates the panel for the type of the event.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class ActiveEventEntry;
class ActiveEventsUI;
class LogSubSystem;
class QorvEventInstance;
class QorvEventMarketComponentInstance;

class ActiveEventDetailsPanel : public Component {
  QORV_TYPE(ActiveEventDetailsPanel, Component)
 public:
  static LogSubSystem& SubSys;

  ActiveEventDetailsPanel();
  ~ActiveEventDetailsPanel() override;

  virtual void Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI);
  void Clear();
  ActiveEventEntry* CurrentView() const;                              // may be null
  QorvEventMarketComponentInstance* MarketComponentInstance() const;  // may be null

 private:
  int32_t FindPanel(const QorvEventInstance& a_event) const;

  // Set by the .tree file.
  Ref<SceneObject> m_panelsParent;
  int32_t m_mapEventPanelTID = 0;
  int32_t m_thermometerPanelTID = 0;
  int32_t m_freeArtifactRemovalPanelTID = 0;
  int32_t m_meteorMeltdownPanelTID = 0;
  int32_t m_segmentedLeaderboardPanelTID = 0;
  int32_t m_tieredSpenderPanelTID = 0;

  Ref<ActiveEventEntry> m_currentView;
};

}  // namespace qorv
