// Common base class of CombatHUDUI and CinematicHUDUI: the countdown while the player scouts another player's town, the
// attack, the speed of replays, the confirmation before leaving, and the cleansing of exhausted units. The virtual
// functions at the end are for the differences between the two.
//
// Implemented in BattleHUD.cpp (mode, countdown, attack, speed), BattleHUDLeaving.cpp and BattleHUDArmy.cpp.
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

  // --- Mode and location ---
  HUDMode Mode() const { return m_hudMode; }
  virtual void ChangeHUDMode(HUDMode a_mode);
  virtual void UpdateMode() = 0;
  CombatMode CombatType() const { return m_combatType; }
  void SetCombatType(CombatMode a_type) { m_combatType = a_type; }
  std::vector<int32_t> GetLocationTowerList() const;  // template ids without duplicates
  TownArmyList* GetLocationArmyList() const;
  const Ref<BattleSquadPanel>& GetBattleSquadPanel() const { return m_battleSquadPanel; }
  void SetArmyListScoutingMode(bool a_scouting);
  virtual void PlayArmyReveal();

  // --- Countdown until the attack starts automatically (see PreCombatTimer) ---
  void CreateCombatTimer();
  void StartPreCombatTimer();
  void StopPreCombatTimer();
  void CloseCombatTimer();
  const Ref<CombatTimerUI>& TimerUI() const { return m_combatTimerUI; }

  // --- Attack ---
  virtual void CanAffordItSoStartCombat() = 0;
  void HandleTestDefenses();
  void HandleReplay();
  void OnStartCombatComplete();  // called when the fight ends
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
  void ResetAnimators();  // gives the models and effects in the town the speed of the replay
  void SkipBtnActive(bool a_active);

  // --- Army ---
  virtual void HideTooManyRadiatedPrompt();
  int32_t GetFirstExhaustionIndex() const;  // -1 if none
  void UpdateCleanseAchievement();
  void ArsenalUIClosed(ArsenalUI* a_arsenal);
  void CloseArsenalWindow();
  static void CloseShop();

  // Called by the controls and the animation clips of the .tree files.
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

 protected:
  BattleHUD();
  ~BattleHUD() override;

  // Must be called each frame. Closes the confirmation when the fight has ended, and starts the attack when the
  // countdown has ended.
  void WatchCountdown();
  // Starts the attack. The army must be valid.
  void Attack();
  // The energy at the start of the fight.
  int32_t StartingEnergy() const;
  void UpdateArmyEnergy(float a_energy);
  Routine AttackAfterASecondCR();
  bool IsStartAnimationPlaying() const;
  void ChooseSpeed(int32_t a_rate);

  // The units in the army bar that are too exhausted to fight, and the price for cleansing them.
  struct Cleansing {
    int32_t exhaustion = 0;
    std::vector<int32_t> units;
    int32_t cost = 0;
  };
  std::optional<Cleansing> FindCleansing() const;  // no value if this army does not get exhausted
  static int32_t Balance(Enums::RTYPE a_type);

  // --- Differences between CombatHUDUI and CinematicHUDUI ---
  virtual void OnLeavingScouting() {}  // called when the player retreats before the fight
  virtual void BeforeConceding() {}
  // Text of the confirmation where no trophies can be lost; may be empty.
  virtual Ref<LocalizationText> EndConfirmationText() const = 0;
  virtual void StartClock() {}
  virtual void AttackRefused() {}  // called when the server refuses the attack
  virtual void ShowSpeed(int32_t /*a_rate*/) {}
  virtual void ClearSelectedUnit() = 0;  // called when the army may change
  virtual void RequestCleansing(const Cleansing& a_cleansing) = 0;

  // Set by the .tree files.
  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<Animator> m_animator;
  Ref<Picture> m_attackBtnImage;  // image of the skip button
  Ref<SceneObject> m_replayControls;
  Ref<BattleSquadPanel> m_battleSquadPanel;
  Ref<LocalizationText> m_cantAffordCleanseLT;
  Ref<LocalizationText> m_confirmRetreatText;
  Ref<LocalizationText> m_confirmEarlyWinText;

  Location m_locationInfo;
  bool m_isLastMinute = false;
  Ref<BuildingInstance> m_townHall;  // of the attacked town, while its battle music plays
  std::vector<Ref<SceneObject>> m_gainedTime;
  std::vector<Ref<SceneObject>> m_starTextAnimationObjects;  // one per star

 private:
  Routine WaitForAttackDelcarationResponse();

  void ConfirmConceding();
  void ShowConcedeDialog(const Ref<LocalizationText>& a_question, int32_t a_trophies);
  void LeaveAtOnce(bool a_isRequestedByPlayer);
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
