// What the combat HUD and its reduced twin for cinematics do alike: the countdown while the player scouts another one's
// town, the attack, the speed of replays, the question before he leaves, and units that have to be cleansed. Where the
// two differ, they say so by the virtual methods at the end.
//
// The bodies stand in BattleHUD.cpp (place, countdown, attack, speed), BattleHUDLeaving.cpp and BattleHUDArmy.cpp.
#pragma once

#include <optional>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class Animator;
class ArsenalUI;
class BattleSquadPanel;
class BuildingInstance;
class CombatManager;
class CombatTimerUI;
class FadeGroup;
class LocalizationText;
class Picture;
class PreCombatTimer;
class QorvPlatformMessageBox;
class ResourceCollection;
class Routine;
class TownArmyList;

class BattleHUD : public Component, public IQorvUIFocus {
  QORV_TYPE(BattleHUD, Component)
 public:
  using CombatMode = qorv::CombatMode;
  enum class HUDMode : int32_t { DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END };

  // --- Modes and place ---
  HUDMode Mode() const { return m_hudMode; }
  virtual void ChangeHUDMode(HUDMode a_mode);
  virtual void UpdateMode() = 0;
  CombatMode CombatType() const { return m_combatType; }
  void SetCombatType(CombatMode a_type) { m_combatType = a_type; }
  std::vector<int32_t> GetLocationTowerList() const;  // each template once
  TownArmyList* GetLocationArmyList() const;
  const Ref<BattleSquadPanel>& GetBattleSquadPanel() const { return m_battleSquadPanel; }
  void SetArmyListScoutingMode(bool a_scouting);
  virtual void PlayArmyReveal();

  // --- The countdown: at its end the attack starts by itself ---
  void CreateCombatTimer();
  void StartPreCombatTimer();
  void StopPreCombatTimer();
  void CloseCombatTimer();
  const Ref<CombatTimerUI>& TimerUI() const { return m_combatTimerUI; }

  // --- The attack ---
  virtual void CanAffordItSoStartCombat() = 0;
  void HandleTestDefenses();
  void HandleReplay();
  void OnStartCombatComplete();  // when the fight ends
  void CombatStartCancelled() {}
  bool CanAffordToAttack(Enums::RTYPE a_type, int32_t a_cost) const;
  bool HaveEnoughResourcesToAttack(const Ref<ResourceCollection>& a_cost);
  Ref<ResourceCollection> GetMissingQuantities(const Ref<ResourceCollection>& a_cost) const;
  void GenerateWarningPopUpNoCitizens();
  void GenerateWarningPopUpInsufficientResources();
  void UpdateDamageAmount(int32_t /*a_townHealth*/) {}
  void UpdatePvPvEDamageAmount(int32_t /*a_townHealth*/) {}

  // --- Leaving ---
  void ConcedeCombat(bool a_showConcedeConfirm);
  void Conceded();
  void ConcedeDialogClosed();
  void HideBuildingPanels();

  // --- Replays and cinematics ---
  void ResetAnimators();  // to the speed of the replay
  void SkipBtnActive(bool a_active);

  // --- The army ---
  virtual void HideTooManyRadiatedPrompt();
  int32_t GetFirstExhaustionIndex() const;  // -1: there is none
  void UpdateCleanseAchievement();
  void ArsenalUIClosed(ArsenalUI* a_arsenal);
  void CloseArsenalWindow();

  // Called by the controls and clips of the trees.
  virtual void ClickedOnAttackButton() = 0;
  void ClickedOnConcedeCombatButton() { ConcedeCombat(true); }
  void ClickedOnSkipButton();
  virtual void ClickedOnCloseAllBlocker();
  void ClickedOnSwapButton();
  void CleanseAllEquippedUnitsClicked();
  void EmitCantAffordCleansePrompt();
  void PlayNormalSpeed() { ChooseSpeed(1); }
  void PlayX2() { ChooseSpeed(2); }
  void PlayX4() { ChooseSpeed(4); }
  virtual void PlayPaused() = 0;
  void Animator_CountdownComplete();
  void TriggerPOISpecificMusic();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  BattleHUD();
  ~BattleHUD() override;

  static CombatManager* Combat();  // none outside of a game

  // What a frame does beside the own work: the question goes when the fight is over, the countdown comes to its end.
  void WatchCountdown();
  // From a valid army on.
  void Attack();
  // The energy with which the fight begins.
  int32_t StartingEnergy() const;
  void TellArmyOfEnergy(float a_energy);
  Routine AttackAfterASecondCR();
  bool IsStartAnimationPlaying() const;
  void ChooseSpeed(int32_t a_rate);

  // The units of the army bar that cannot fight, and what it costs to change that.
  struct Cleansing {
    int32_t exhaustion = 0;
    std::vector<int32_t> units;
    int32_t cost = 0;
  };
  std::optional<Cleansing> FindCleansing() const;  // none for an army that does not tire
  static int32_t Balance(Enums::RTYPE a_type);

  // --- Where the two differ ---
  virtual void WhenLeavingScouting() {}  // the player retreats before the fight
  virtual void BeforeConceding() {}
  virtual Ref<LocalizationText> EndQuestion() const = 0;  // where nobody loses trophies; an empty text says nothing
  virtual void StartClock() {}
  virtual void AttackRefused() {}  // by the server
  virtual void ShowSpeed(int32_t /*a_rate*/) {}
  virtual void ForgetSelectedUnit() = 0;  // the army may change
  virtual void RequestCleansing(const Cleansing& a_cleansing) = 0;

  // Set in the trees.
  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<Animator> m_animator;
  Ref<Picture> m_attackBtnImage;  // on the button that skips
  Ref<SceneObject> m_replayControls;
  Ref<BattleSquadPanel> m_battleSquadPanel;
  Ref<LocalizationText> m_cantAffordCleanseLT;
  Ref<LocalizationText> m_confirmRetreatText;
  Ref<LocalizationText> m_confirmEarlyWinText;

  Location m_locationInfo;
  bool m_isLastMinute = false;
  Ref<BuildingInstance> m_townHall;  // of the town that is fought for, while its music plays
  std::vector<Ref<SceneObject>> m_gainedTime;
  std::vector<Ref<SceneObject>> m_starTextAnimationObjects;  // by star

 private:
  Routine WaitForAttackDelcarationResponse();

  void AskInBattle();
  void Ask(const Ref<LocalizationText>& a_question, int32_t a_trophies);
  void LeaveAtOnce(bool a_wasToldByPlayer);
  static int32_t TrophyLoss(size_t a_entry);

  HUDMode m_hudMode = HUDMode::DEFAULT;
  CombatMode m_combatType = CombatMode::REPLAY;
  Ref<ResourceCollection> m_missingRes;
  Ref<PreCombatTimer> m_preCombatTimer;
  Ref<CombatTimerUI> m_combatTimerUI;
  Ref<QorvPlatformMessageBox> m_waitDialog;
  Ref<QorvPlatformMessageBox> m_concedeDialog;
};

QORV_ENUM(BattleHUD::HUDMode)

}  // namespace qorv
