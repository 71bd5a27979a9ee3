// The popup behind the town's meteor button. It shows when the meteors on the map change and which artifacts are
// available on each day of the week, and lets the player pay to replace the meteors immediately.
#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Label;
class LogSubSystem;
class PeriodicPOIControllerTemplate;

// Shows the artifacts that are available on one day of the week.
class MeteorDayPanel final : public Component {
  QORV_TYPE(MeteorDayPanel, Component)
 public:
  MeteorDayPanel() = default;

  // a_on: whether the day is today. a_availableCrystals: kinds of crystals, counted from 1.
  void Init(bool a_on, const std::set<int32_t>& a_availableCrystals);

 private:
  // Set by the .tree file.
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

  Event<> del_buttonClicked;  // raised only if the player can pay

  void Init(Ref<PeriodicPOIControllerTemplate> a_template);
  void ResetMeteorsButtonClicked();  // charges the price once the server has confirmed the reset

 private:
  // Set by the .tree file.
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

  void Init();  // must be called after the popup was created
  void UpdateDays();
  void CloseButtonClicked();
  void OnInfoButtonClicked();

 protected:
  void FinishClose() override;

 private:
  void ShowMeteors();
  Routine UpdateCR();

  // Set by the .tree file.
  Ref<Label> m_timeTilAutoRefreshText;
  Ref<ResetMeteorButton> m_resetButton;
  Ref<Label> m_noneLeftText;
  Ref<Label> m_othersFirstText;
  std::vector<Ref<MeteorDayPanel>> m_dayPanels;  // Sunday first
};

}  // namespace qorv
