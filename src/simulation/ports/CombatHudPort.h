// What a battle tells the screens that lie over it, and the little that it takes from them: the army as the player
// arranged it, and what the player answers after the fight. Every operation does nothing unless the screens give it a
// body.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

class BattleResultPvP;
class BuildingInstance;
class CitizenData;
class CitizenInstance;
class TownArmyList;
struct CombatCompletionState;
struct Location;

class CombatHudPort : public PortOf<CombatHudPort> {
 public:
  virtual ~CombatHudPort() = default;

  // --- Scouting ---
  virtual void ShowHud(bool /*a_isReplay*/) {}
  virtual void SetVisible(bool /*a_isVisible*/) {}
  virtual void InitEnergyBar() {}
  virtual void SetupScoutingPhase(const Location& /*a_location*/) {}
  virtual void Preload(TownArmyList& /*a_army*/, int32_t /*a_totalCombatTime*/, int32_t /*a_totalGoo*/) {}

  // --- The fight ---
  // In the order of the squad panel; none without a panel.
  virtual std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const { return std::nullopt; }
  virtual bool EnergyAlwaysFull() const { return false; }  // switched by the console
  virtual void RegisterCombatEvents() {}
  virtual void ShowReplayControls(bool /*a_show*/) {}
  virtual void EmitEnergyGain(int32_t /*a_gain*/, const FixedVector3& /*a_position*/) {}  // a floating number
  virtual void UpdateEnergyDeployment(FixedValue /*a_amount*/, bool /*a_changed*/, BuildingInstance* /*a_source*/) {}
  virtual void ObtainStar(BuildingInstance& /*a_building*/) {}
  virtual void ObtainTime(BuildingInstance& /*a_building*/, int32_t /*a_seconds*/, int32_t /*a_ticks*/) {}
  virtual void NewUnitPlaced(CitizenInstance& /*a_unit*/) {}
  virtual void CombatConcluded() {}

  // --- After the fight ---
  virtual void HandleCombatEnding() {}
  virtual void DeactivatePowerButtons() {}
  virtual void OnPvPScoutingConceded() {}
  virtual void SetPvPResults(BattleResultPvP& /*a_result*/) {}
  // The player picks a message for the opponent, which comes back through the combat. False: there is no such screen.
  virtual bool OpenPvPMessage(bool /*a_victory*/, const std::string& /*a_townName*/) { return false; }
  virtual void CleanUp() {}
  virtual void DisplayCombatResults(const CombatCompletionState& /*a_state*/) {}
  virtual bool IsSummaryActive() const { return false; }
  // Once its background has come; at once without a summary. Not called for a test of the own defences.
  virtual void WaitForCombatSummaryPanelFade(std::function<void()> a_callback) { a_callback(); }
  virtual void RestartTestDefenses() {}
  virtual void ReturnHomeAfterReplay() {}

  static CombatHudPort& None();
};

}  // namespace qorv
