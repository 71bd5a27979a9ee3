// The interface between a battle and the screens shown on top of it. The screens provide the army as arranged by the
// player and the player's decisions after the battle. The default implementations do nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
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

  // --- Battle ---
  // Returns the units in the order of the squad panel, or nullopt without a panel.
  virtual std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const { return std::nullopt; }
  virtual bool EnergyAlwaysFull() const { return false; }  // set by the console
  virtual void RegisterCombatEvents() {}
  virtual void ShowReplayControls(bool /*a_show*/) {}
  virtual void EmitEnergyGain(int32_t /*a_gain*/, const FixedVector3& /*a_position*/) {}  // shows a floating number
  virtual void UpdateEnergyDeployment(FixedValue /*a_amount*/, bool /*a_changed*/, BuildingInstance* /*a_source*/) {}
  virtual void ObtainStar(BuildingInstance& /*a_building*/) {}
  virtual void ObtainTime(BuildingInstance& /*a_building*/, int32_t /*a_seconds*/, int32_t /*a_ticks*/) {}
  virtual void NewUnitPlaced(CitizenInstance& /*a_unit*/) {}
  virtual void CombatConcluded() {}

  // --- After the battle ---
  virtual void HandleCombatEnding() {}
  virtual void DeactivatePowerButtons() {}
  virtual void OnPvPScoutingConceded() {}
  virtual void SetPvPResults(BattleResultPvP& /*a_result*/) {}
  // The player chooses a message for the opponent, which the screen passes to CombatManager. Returns false if there is
  // no such screen.
  virtual bool OpenPvPMessage(bool /*a_victory*/, const std::string& /*a_townName*/) { return false; }
  // Shows that the game is waiting for the server, until the last copy of the returned pointer is destroyed.
  virtual std::shared_ptr<void> ShowSpinner() { return nullptr; }
  virtual void CleanUp() {}
  virtual void DisplayCombatResults(const CombatCompletionState& /*a_state*/) {}
  virtual bool IsSummaryActive() const { return false; }
  // Calls a_callback when the background of the summary is visible, or immediately if there is no summary. Not called
  // after a test of the own defences.
  virtual void WaitForCombatSummaryPanelFade(std::function<void()> a_callback) { a_callback(); }
  virtual void RestartTestDefenses() {}
  virtual void ReturnHomeAfterReplay() {}
};

}  // namespace qorv
