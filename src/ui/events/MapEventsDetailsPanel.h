// The details of an event with a map of its own: the map with its points, which are attacked from here, and a bar of
// progress beside it. ActiveEventsUI loads the map behind the screen.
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
  void OnShopButtonClicked() override;  // the map stays for the way back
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

  // Set in the tree.
  Ref<ThermometerEventDetailsPanel> m_eventThermometerView;
  Ref<SceneObject> m_eventThermometerInfoButtonGO;
  Ref<SceneObject> m_eventThermometerActivitiesGO;
  Ref<EventMapInputPassthrough> m_mapHolder;

  std::vector<Ref<InWorld_POIName>> m_poiNames;
  Ref<InWorld_POIName> m_poiLowestUnlockTimeUI;  // of the point that opens next; none when none is to come
  RoutineHandle m_countDown;
  bool m_isLoaded = false;  // Init is through
  bool m_skipMapClear = false;
};

}  // namespace qorv
