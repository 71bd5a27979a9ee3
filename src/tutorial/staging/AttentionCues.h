// Steps that draw the player's attention to something with a highlight or a sound while their StatefulActionList runs.
// They succeed immediately.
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

// --- Town ---

class HighlightBuildingsAction : public StatefulAction {
  QORV_TYPE(HighlightBuildingsAction, StatefulAction)
 public:
  HighlightBuildingsAction();
  ~HighlightBuildingsAction() override;

  void Start() override;
  void CleanUp() override;

 private:
  std::vector<int32_t> BuildingIdentifiers;  // template ids
  std::string m_tintCurveName;               // empty: no highlight, but CleanUp still stops any current tint curve

  std::vector<Ref<BuildingRenderBehavior>> m_highlightedBuildings;
};
// With m_repeat, the pulse is repeated while other steps of the list are in progress.
class HighlightDeploymentZoneAction : public StatefulAction {
  QORV_TYPE(HighlightDeploymentZoneAction, StatefulAction)
 public:
  HighlightDeploymentZoneAction();
  ~HighlightDeploymentZoneAction() override;

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  Color m_tintColor;
  float m_curveDuration = 0;  // seconds between two pulses
  bool m_repeat = false;

  Ref<AreaDrawerPulseData> m_pulseData;
  float m_elapsedTime = 0;
};

// --- Arsenal ---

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
  bool m_isInUnitSlot = false;  // highlights the unit's slot if it has one, otherwise its card

  Ref<ArsenalTokenEntry> m_unitView;
  Ref<ArsenalSelectedUnitEntry> m_unitSlot;
};

// --- Town editor ---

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

// --- Town buttons ---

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

// The sound fades out when the list ends.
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
