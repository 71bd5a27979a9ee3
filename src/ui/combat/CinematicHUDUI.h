// The HUD that replaces CombatHUDUI during a cinematic, and while a tutorial waits for a tap: a skip button, the "tap
// to continue" prompt, and the army bar. FightScreens creates it on demand.
#pragma once

#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"
#include "ui/combat/BattleHUD.h"

namespace qorv {

class BattleRecordPvP;
class BlockWorldInteractionBehavior;

class CinematicHUDUI final : public BattleHUD {
  QORV_TYPE(CinematicHUDUI, BattleHUD)
 public:
  static Event<int32_t, bool> OnDeployEnergyChange;  // independent of CombatHUDUI::OnDeployEnergyChange
  static bool CSREnergyAlwaysFull;
  static Ref<BattleRecordPvP> PvPReplayRecord;

  CinematicHUDUI();
  ~CinematicHUDUI() override;

  // --- Cinematics and tutorials ---
  void ShowTapToContinue(bool a_show);
  void ShowBars();  // at the top and bottom of the screen
  void EnableWorldInteractionBlocker(bool a_enabled);
  void CloseUI(bool a_force) override;

  // --- Mode and location ---
  void UpdateMode() override;
  void CopyLocation(const Location& a_location) { m_locationInfo = a_location; }  // without updating the display
  void SetLocationInfo(const Location& a_location);
  void SetupOpponentPanelInfo(const Location& a_location);
  void ShowCombatHUD();
  int32_t GainedTimeTID() const { return m_gainedTimeTID; }
  int32_t GainedStarTID() const { return m_gainedStarTID; }

  // --- Fight ---
  void CanAffordItSoStartCombat() override;
  void SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat);
  void ShowStarText(int32_t a_index);
  void PlayGooBarReveal();
  void HandleCombatEnding();
  void SetReplayControlVisibility(bool a_visible);

  // Called by the controls and the animation clips of the .tree file.
  void ClickedOnAttackButton() override;
  void PlayPaused() override;
  void Animator_StartCombatComplete();
  void ClickedOnContinue();  // a tap anywhere on the screen

  void OnFrame() override { WatchCountdown(); }

 protected:
  Ref<LocalizationText> EndConfirmationText() const override;
  void ClearSelectedUnit() override;
  void RequestCleansing(const Cleansing& a_cleansing) override;

 private:
  void ShowAllCleansed();

  Ref<SceneObject> m_tapToContinueObject;
  Ref<SceneObject> m_bars;
  Ref<BlockWorldInteractionBehavior> m_blockWorldInteractionBehavior;
  int32_t m_gainedTimeTID = 0;
  int32_t m_gainedStarTID = 0;
};

}  // namespace qorv
