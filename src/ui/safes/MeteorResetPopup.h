// Opened from the meteor button of the town: when the meteors of the map change by themselves, which artifacts each day
// of the week brings, and a button that pays for new ones at once.
#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Label;
class LogSubSystem;
class PeriodicPOIControllerTemplate;

// What one day of the week brings.
class MeteorDayPanel final : public Component {
  QORV_TYPE(MeteorDayPanel, Component)
 public:
  MeteorDayPanel() = default;

  // a_on: it is today. The kinds of crystals count from 1.
  void Init(bool a_on, const std::set<int32_t>& a_availableCrystals);

 private:
  // Set in the tree.
  Ref<SceneObject> m_onPanel;
  Ref<SceneObject> m_offPanel;
  std::vector<Ref<SceneObject>> m_artifactsOn;  // by kind
  std::vector<Ref<SceneObject>> m_artifactsOff;
};

class ResetMeteorButton final : public Component {
  QORV_TYPE(ResetMeteorButton, Component)
 public:
  ResetMeteorButton();
  ~ResetMeteorButton() override;

  Event<> del_buttonClicked;  // the player can pay

  void Init(Ref<PeriodicPOIControllerTemplate> a_template);
  void ResetMeteorsButtonClicked();  // the server confirms it, and only then the price is paid

 private:
  // Set in the tree.
  Ref<Label> m_resetCostText;

  Ref<PeriodicPOIControllerTemplate> m_template;
};

class MeteorResetPopup final : public QorvBaseUI {
  QORV_TYPE(MeteorResetPopup, QorvBaseUI)
 public:
  static constexpr const char* DailyArtifactTableNameA = "POISlotDoWA";
  static constexpr const char* DailyArtifactTableNameB = "POISlotDoWB";
  static LogSubSystem& SubSys;

  MeteorResetPopup();
  ~MeteorResetPopup() override;

  void Init();  // by whoever has made it
  void UpdateDays();
  void CloseButtonClicked();
  void OnInfoButtonClicked();

 protected:
  void FinishClose() override;

 private:
  void ShowReset();  // or why there is none

  // Set in the tree.
  Ref<Label> m_timeTilAutoRefreshText;
  Ref<ResetMeteorButton> m_resetButton;
  std::vector<Ref<MeteorDayPanel>> m_dayPanels;  // Sunday first
};

}  // namespace qorv
