// Steps that draw the player's eye to something as long as their list runs, or let him hear it. They succeed at once.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/Vectors.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class AreaDrawerPulseData;
class ArsenalSelectedUnitEntry;
class ArsenalTokenEntry;
class BuildingRenderBehavior;
class TownEditHUDUI;

// --- In the town ---

class HighlightBuildingsAction : public StatefulAction {
  QORV_TYPE(HighlightBuildingsAction, StatefulAction)
 public:
  HighlightBuildingsAction();
  ~HighlightBuildingsAction() override;

  void Start() override;
  void CleanUp() override;

 private:
  std::vector<int32_t> BuildingIdentifiers;  // template ids
  std::string m_tintCurveName;               // none: the list's end still ends what tints them then

  std::vector<Ref<BuildingRenderBehavior>> m_highlightedBuildings;
};
// It repeats while something else in its list waits.
class HighlightDeploymentZoneAction : public StatefulAction {
  QORV_TYPE(HighlightDeploymentZoneAction, StatefulAction)
 public:
  HighlightDeploymentZoneAction();
  ~HighlightDeploymentZoneAction() override;

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  Color m_tintColor;
  float m_curveDuration = 0;  // seconds from one pulse to the next
  bool m_repeat = false;

  Ref<AreaDrawerPulseData> m_pulseData;
  float m_elapsedTime = 0;
};

// --- In the arsenal ---

class HighlightUMVUnitAction : public StatefulAction {
  QORV_TYPE(HighlightUMVUnitAction, StatefulAction)
 public:
  HighlightUMVUnitAction();
  ~HighlightUMVUnitAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_unitID = 0;
  bool m_isInUnitSlot = false;  // its seat, if it has one

  Ref<ArsenalTokenEntry> m_unitView;
  Ref<ArsenalSelectedUnitEntry> m_unitSlot;
};

// --- In the editor of the town ---

class PulseEditorAction : public StatefulAction {
  QORV_TYPE(PulseEditorAction, StatefulAction)
 public:
  PulseEditorAction();
  ~PulseEditorAction() override;

  bool CanStart() final;
  void Start() final;
  void CleanUp() final;

 protected:
  virtual void Pulse(TownEditHUDUI& a_editor, bool a_show) const = 0;

 private:
  Ref<TownEditHUDUI> m_townEditHUD;
};
class PulseConstructionBarAction final : public PulseEditorAction {
  QORV_TYPE(PulseConstructionBarAction, PulseEditorAction)
  void Pulse(TownEditHUDUI& a_editor, bool a_show) const override;
};
class PulseTowerBarAction final : public PulseEditorAction {
  QORV_TYPE(PulseTowerBarAction, PulseEditorAction)
  void Pulse(TownEditHUDUI& a_editor, bool a_show) const override;
};
class PulseTowerCardPipAction final : public PulseEditorAction {
  QORV_TYPE(PulseTowerCardPipAction, PulseEditorAction)
  void Pulse(TownEditHUDUI& a_editor, bool a_show) const override;
};

// --- Buttons of the town ---

class ArsenalButtonGlowAction : public StatefulAction {
  QORV_TYPE(ArsenalButtonGlowAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};
class BattleButtonGlowAction : public StatefulAction {
  QORV_TYPE(BattleButtonGlowAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// --- Sounds ---

// It fades when the list ends.
class PlayAudioAction : public StatefulAction {
  QORV_TYPE(PlayAudioAction, StatefulAction)
 public:
  int32_t BankId() const { return m_bankID; }
  const std::string& GroupName() const { return m_groupName; }

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  int32_t m_bankID = 0;
  std::string m_groupName;
};

}  // namespace qorv
