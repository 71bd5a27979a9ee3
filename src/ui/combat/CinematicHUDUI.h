// What lies over a battle in place of the combat HUD while a cinematic plays, and while a tutorial waits for a tap: a
// button that skips, "tap to continue", the army bar. QorvUICentralizer makes it when it is needed.
//
// Much of it does the same as the combat HUD, through CombatHudSteps. What differs does so on purpose.
#pragma once

#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/combat/CombatLocation.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class Animator;
class ArsenalUI;
class BattleRecordPvP;
class BattleSquadPanel;
class BlockWorldInteractionBehavior;
class CombatTimerUI;
class FadeGroup;
class LocalizationText;
class Picture;
class PreCombatTimer;
class QorvPlatformMessageBox;
class ResourceCollection;
class Routine;
class TownArmyList;

class CinematicHUDUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(CinematicHUDUI, Component)
 public:
  using CombatMode = qorv::CombatMode;
  enum class HUDMode : int32_t { DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END };

  static Event<int32_t, bool> OnDeployEnergyChange;  // its own, apart from that of the combat HUD
  static bool CSREnergyAlwaysFull;
  static Ref<BattleRecordPvP> PvPReplayRecord;

  CinematicHUDUI();
  ~CinematicHUDUI() override;

  // --- Cinematics and tutorials ---
  void ShowTapToContinue(bool a_show);
  void SkipBtnActive(bool a_active);
  void EnableWorldInteractionBlocker(bool a_enabled);
  void CloseUI(bool a_force) override;

  // --- Modes and place ---
  HUDMode Mode() const { return m_hudMode; }
  void ChangeHUDMode(HUDMode a_mode);
  void UpdateMode();
  CombatMode CombatType() const { return m_combatType; }
  void SetCombatType(CombatMode a_type) { m_combatType = a_type; }
  const Location& LocationInfo() const { return m_locationInfo; }
  void CopyLocation(const Location& a_location) { m_locationInfo = a_location; }  // and nothing else
  void SetLocationInfo(const Location& a_location);
  void SetupOpponentPanelInfo(const Location& a_location);
  const Ref<BattleSquadPanel>& GetBattleSquadPanel() const { return m_battleSquadPanel; }
  void SetArmyListScoutingMode(bool a_scouting);
  void ShowCombatHUD();
  std::vector<int32_t> GetLocationTowerList() const;
  TownArmyList* GetLocationArmyList() const;
  int32_t GainedTimeTID() const { return m_gainedTimeTID; }
  int32_t GainedStarTID() const { return m_gainedStarTID; }

  // --- Scouting and attack ---
  void CreateCombatTimer();
  void StartPreCombatTimer();
  void StopPreCombatTimer();
  void CloseCombatTimer();
  void CanAffordItSoStartCombat();
  void HandleTestDefenses();
  void HandleReplay();
  void SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat);
  void OnStartCombatComplete();
  bool CanAffordToAttack(Enums::RTYPE a_type, int32_t a_cost) const;
  bool HaveEnoughResourcesToAttack(ResourceCollection& a_cost);
  Ref<ResourceCollection> GetMissingQuantities(ResourceCollection& a_cost) const;
  void GenerateWarningPopUpNoCitizens();
  void GenerateWarningPopUpInsufficientResources();
  void CombatStartCancelled() {}
  void UpdateDamageAmount(int32_t /*a_townHealth*/) {}
  void UpdatePvPvEDamageAmount(int32_t /*a_townHealth*/) {}
  void ShowStarText(int32_t a_index);
  void PlayGooBarReveal();
  void PlayArmyReveal();

  // --- Leaving, and the end of the fight ---
  void ConcedeCombat(bool a_showConcedeConfirm);
  void Conceded();
  void ConcedeDialogClosed();
  void HideBuildingPanels();
  void HandleCombatEnding();
  void SetReplayControlVisibility(bool a_visible);
  void ResetAnimators();

  // --- The army ---
  void ArsenalUIClosed(ArsenalUI* a_arsenal);
  void CloseArsenalWindow();
  void HideTooManyRadiatedPrompt();
  int32_t GetFirstExhaustionIndex() const;
  void UpdateCleanseAchievement();

  // Called by the controls and clips of its tree.
  void ClickedOnSkipButton();
  void ClickedOnAttackButton();
  void ClickedOnConcedeCombatButton();
  void ClickedOnCloseAllBlocker();
  void ClickedOnSwapButton();
  void CleanseAllEquippedUnitsClicked();
  void EmitCantAffordCleansePrompt();
  void PlayPaused();
  void PlayNormalSpeed();
  void PlayX2();
  void PlayX4();
  void Animator_CountdownComplete();
  void Animator_StartCombatComplete();
  void TriggerPOISpecificMusic();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void SetSpeed(int32_t a_rate);
  Routine WaitForAttackDelcarationResponse();
  Routine DelayedAttackCR();

  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<Picture> m_attackBtnImage;  // on the button that skips
  Ref<SceneObject> m_replayControls;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_tapToContinueObject;
  Ref<BlockWorldInteractionBehavior> m_blockWorldInteractionBehavior;
  Ref<BattleSquadPanel> m_battleSquadPanel;
  int32_t m_gainedTimeTID = 0;
  int32_t m_gainedStarTID = 0;
  Ref<LocalizationText> m_cantAffordCleanseLT;
  Ref<LocalizationText> m_confirmRetreatText;
  Ref<LocalizationText> m_confirmEarlyWinText;

  HUDMode m_hudMode = HUDMode::DEFAULT;
  Location m_locationInfo;
  CombatMode m_combatType = CombatMode::REPLAY;
  Ref<ResourceCollection> m_missingRes;
  std::vector<Ref<SceneObject>> m_gainedTime;
  std::vector<Ref<SceneObject>> m_starTextAnimationObjects;
  Ref<PreCombatTimer> m_preCombatTimer;
  Ref<CombatTimerUI> m_combatTimerUI;
  Ref<QorvPlatformMessageBox> m_waitDialog;
  Ref<QorvPlatformMessageBox> m_concedeDialog;
};

QORV_ENUM(CinematicHUDUI::HUDMode)

}  // namespace qorv
