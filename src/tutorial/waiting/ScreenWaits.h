// Steps that wait until a screen is ready, has played an animation or is closed, and the requirement
// UnitInspectionDisplayed.
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/rules/Requirement.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class Animator;
class CrystalRewardEntry;
class GuildSearchUI;
class Routine;
class SceneObject;
class TownLevelUpDetailsUI;

// Waits until the unit is selected in the army bar or, with m_notSelected, until it is not.
class ArmyListElementSelectedAction : public StatefulAction {
  QORV_TYPE(ArmyListElementSelectedAction, StatefulAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  int32_t m_unitID = 0;
  bool m_notSelected = false;
};

// Waits until all cards of the arsenal are loaded.
class UMVInitializedAction : public StatefulAction {
  QORV_TYPE(UMVInitializedAction, StatefulAction)
 public:
  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
};

// Waits until a crystal with the given properties is revealed after a meteor was opened.
class CrystalInMeteorViewAction : public StatefulAction {
  QORV_TYPE(CrystalInMeteorViewAction, StatefulAction)
 public:
  CrystalInMeteorViewAction();
  ~CrystalInMeteorViewAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  bool m_hasSetBonus = false;
  bool m_hasFactionRequirement = false;

  std::vector<Ref<CrystalRewardEntry>> m_lootViews;
};

// Waits until an animator has been in m_startState and then reaches m_endState. If m_startState is empty, only
// m_endState counts.
class TrackAnimationStateAction : public StatefulAction {
  QORV_TYPE(TrackAnimationStateAction, StatefulAction)
 public:
  TrackAnimationStateAction();
  ~TrackAnimationStateAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  std::string m_objectName;
  std::string m_startState;
  std::string m_endState;

  Ref<Animator> m_animator;
  bool m_started = false;
};

// Waits until the object is hidden or destroyed.
class TrackGameObjectActiveAction : public StatefulAction {
  QORV_TYPE(TrackGameObjectActiveAction, StatefulAction)
 public:
  TrackGameObjectActiveAction();
  ~TrackGameObjectActiveAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  std::string m_objectName;

  Ref<SceneObject> m_object;
};

// Waits for the duration of the clip that plays when the step starts.
class WaitForCurrentAnimationToEndAction : public StatefulAction {
  QORV_TYPE(WaitForCurrentAnimationToEndAction, StatefulAction)
 public:
  WaitForCurrentAnimationToEndAction();
  ~WaitForCurrentAnimationToEndAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  std::string m_objectName;

  Ref<Animator> m_animator;
  double m_startTime = 0;
  float m_duration = 0;
};

class WaitForEndOfFrameAction : public StatefulAction {
  QORV_TYPE(WaitForEndOfFrameAction, StatefulAction)
 public:
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override { m_frameEnded = false; }

 private:
  static Routine WaitCR(Ref<WaitForEndOfFrameAction> a_self);

  bool m_frameEnded = false;
};

class WaitForGuildsLoadedAction : public StatefulAction {
  QORV_TYPE(WaitForGuildsLoadedAction, StatefulAction)
 public:
  WaitForGuildsLoadedAction();
  ~WaitForGuildsLoadedAction() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  Ref<GuildSearchUI> m_search;
};

class WaitForLevelUpSummaryToClose : public StatefulAction {
  QORV_TYPE(WaitForLevelUpSummaryToClose, StatefulAction)
 public:
  WaitForLevelUpSummaryToClose();
  ~WaitForLevelUpSummaryToClose() override;

  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  Ref<TownLevelUpDetailsUI> m_summary;
};

// True if the details of this unit or tower are shown.
class UnitInspectionDisplayed : public ServerShared::Requirement {
  QORV_TYPE(UnitInspectionDisplayed, ServerShared::Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<UnitInspectionDisplayed>(*this); }
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_unitID = 0;
};

}  // namespace qorv
