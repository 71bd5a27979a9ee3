// What lies over a battle in place of the combat HUD while a cinematic plays, and while a tutorial waits for a tap: a
// button that skips, "tap to continue", the army bar. FightScreens makes it when it is needed.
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
  static Event<int32_t, bool> OnDeployEnergyChange;  // its own, apart from that of the combat HUD
  static bool CSREnergyAlwaysFull;
  static Ref<BattleRecordPvP> PvPReplayRecord;

  CinematicHUDUI();
  ~CinematicHUDUI() override;

  // --- Cinematics and tutorials ---
  void ShowTapToContinue(bool a_show);
  void ShowBars();  // of a cinematic, above and below
  void EnableWorldInteractionBlocker(bool a_enabled);
  void CloseUI(bool a_force) override;

  // --- Modes and place ---
  void UpdateMode() override;
  void CopyLocation(const Location& a_location) { m_locationInfo = a_location; }  // and nothing else
  void SetLocationInfo(const Location& a_location);
  void SetupOpponentPanelInfo(const Location& a_location);
  void ShowCombatHUD();
  int32_t GainedTimeTID() const { return m_gainedTimeTID; }
  int32_t GainedStarTID() const { return m_gainedStarTID; }

  // --- The fight ---
  void CanAffordItSoStartCombat() override;
  void SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat);
  void ShowStarText(int32_t a_index);
  void PlayGooBarReveal();
  void HandleCombatEnding();
  void SetReplayControlVisibility(bool a_visible);

  // Called by the controls and clips of the tree.
  void ClickedOnAttackButton() override;
  void PlayPaused() override;
  void Animator_StartCombatComplete();
  void ClickedOnContinue();  // anywhere on the screen

  void OnFrame() override { WatchCountdown(); }

 protected:
  Ref<LocalizationText> EndQuestion() const override;
  void ForgetSelectedUnit() override;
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
