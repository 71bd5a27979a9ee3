// The details of an event with its own map: the map, from which its points can be attacked, and a progress bar.
// ActiveEventsUI loads the map behind the screen.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class EventMapInputPassthrough;
class InWorld_POIName;
class QorvEventComponentData;
class ThermometerEventDetailsPanel;

class MapEventsDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(MapEventsDetailsPanel, ActiveEventEntry)
 public:
  MapEventsDetailsPanel();
  ~MapEventsDetailsPanel() override;

  void Init(Ref<QorvEventInstance> a_event, ActiveEventsUI* a_parentUI) override;
  void RefreshView() override;
  void OnShopButtonClicked() override;  // keeps the map loaded
  void OnMapLoadComplete();
  void ShowThermoActivities(bool a_show);
  void POIEntered();

  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void LoadThermometer();
  bool LoadThermometerView(QorvEventComponentData* a_component);
  void ShowThermometer(bool a_show);
  void LoadRegion();
  Routine CountDownToUnlockCR();
  Routine LeaveForFightCR();

  // Set by the .tree file.
  Ref<ThermometerEventDetailsPanel> m_eventThermometerView;
  Ref<SceneObject> m_eventThermometerInfoButtonGO;
  Ref<SceneObject> m_eventThermometerActivitiesGO;
  Ref<EventMapInputPassthrough> m_mapHolder;

  std::vector<Ref<InWorld_POIName>> m_poiNames;
  Ref<InWorld_POIName> m_poiLowestUnlockTimeUI;  // label of the point that unlocks next; null if there is none
  RoutineHandle m_countDown;
  bool m_isLoaded = false;  // true after Init has started to load the event's map
  bool m_skipMapClear = false;
};

}  // namespace qorv
