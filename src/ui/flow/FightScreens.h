// Part of QorvUICentralizer for fights and their scouting phase: the combat HUD, the HUD of cinematics and the quest
// dialog. Access it with Screens::Fight(). Calls for a HUD that does not exist are ignored.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/math/Vectors.h"
#include "simulation/combat/CombatLocation.h"

namespace qorv {

class BattleResultPvP;
class BattleSquadPanel;
class BuildingInstance;
class CinematicHUDUI;
class CombatHUDUI;
class PvPData;
class QuestTemplate;
class TownArmyList;
class TutorialDialogPopup;

class FightScreens {
 public:
  // --- Screens; each may be null ---
  CombatHUDUI* CombatHUD() const;
  BattleSquadPanel* ArmyBar() const;  // part of the combat HUD
  CinematicHUDUI* CinematicHUD() const;

  // --- Location and army ---
  // True if the combat or cinematic HUD is active, even while SetCombatHUDVisible(false) hides it.
  bool HUDActive() const;
  bool IsScouting() const;  // true if the army bar is in scouting mode
  const Location& CombatLocation() const { return m_combatLocation; }
  void SetCombatLocation(const Location& a_location) { m_combatLocation = a_location; }
  void LeaveCombatLocation() { m_combatLocation.Type = Location::LOCATIONTYPE::NONE; }
  TownArmyList* ArmyList();  // the army set by the combat location, or else the player's
  int32_t CitizensInArmyList() const { return m_citizensInArmyList; }
  void SetCitizensInArmyList(int32_t a_count) { m_citizensInArmyList = a_count; }
  bool UnitBeingDragged() const { return m_unitBeingDragged; }
  void SetUnitBeingDragged(bool a_dragged) { m_unitBeingDragged = a_dragged; }
  bool DisplayUnitCounts() const;
  void SetDisplayUnitCounts(bool a_display);

  // --- Start of the fight ---
  void SetUpForCombat();
  void InitiateCombat(bool a_ok);  // a_ok: if false, cancels the attack
  void CombatStarting();
  void AllowUnitSelections();
  void RegisterCombatEvents();
  void UnRegisterCombatEvents();

  // --- Combat HUD ---
  void ShowTheCombatHUD(bool a_isReplay);
  void SetCombatHUDVisible(bool a_visible);
  void ShowDefenseLevels(bool a_show);
  void UpdateCombatAttackHUD(int32_t a_townHealth);  // in percent
  void RemoveSwapUnitsButton();
  void SetReplayControlVisibility(bool a_visible);
  void InitEnergyBar();
  void UpdateEnergyDeployment(FixedValue a_energy, bool a_changed, BuildingInstance* a_source);
  void UpdateEnergyCostPreview(int32_t a_cost);
  void EmitEnergyGain(int32_t a_gain, const Vector3& a_position);
  void DeductReplayEnergy(int32_t a_cost);
  int32_t GetCurrentDeployEnergy() const;
  void ObtainStar(BuildingInstance& a_building);
  void ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks);
  void TurnOffTimer();
  void TurnOnTimer();
  void ForceCompleteTimer();
  void SetInfiniteTime();
  void UpdateUnitCount(int32_t a_count);
  void DeselectCitizen();
  void ReselectLastCitizen();

  // --- Cinematics and quest dialog ---
  void PreloadCinematicHUD();
  bool IsCinematicHUDLoaded() const;
  void ShowCinematicHUD();
  void DestroyCinematicHUD();
  void OpenQuestTutorialDialog(QuestTemplate* a_quest);
  void SetQuestTutorialDialogActive(bool a_active);

  // --- End of the fight ---
  void HandleCombatEnding();
  void HideCombatHUD();
  void CleanupCombatHUD();
  void SetPvPResults(BattleResultPvP& a_result);
  BattleResultPvP* PvPResults() const;  // result of the last fight against a player; may be null
  PvPData* StartingRank() const;        // the player's rank before that fight; may be null

 protected:
  void ForgetArmy() { m_townArmy = nullptr; }

  Ref<CombatHUDUI> m_combatHUD;  // set by the .scene file

 private:
  void CloseQuestDialog();

  Ref<CinematicHUDUI> m_cinematicHUD;
  Ref<TutorialDialogPopup> m_questDialogPopup;
  Location m_combatLocation;
  Ref<TownArmyList> m_townArmy;
  int32_t m_citizensInArmyList = 0;
  bool m_unitBeingDragged = false;
  Ref<PvPData> m_startingRank;
  Ref<BattleResultPvP> m_battlePvPResults;
};

}  // namespace qorv
