// Implements CombatHudPort: forwards calls of the combat simulation to the parts of QorvUICentralizer, to
// TargetIndicatorManager and to CombatPreloader. Calls to objects that do not exist are ignored.
#pragma once

#include "simulation/ports/CombatHudPort.h"

namespace qorv {

class BattleScreens final : public CombatHudPort {
 public:
  static BattleScreens& Instance();

  void ShowHud(bool a_isReplay) override;
  void SetVisible(bool a_isVisible) override;
  void InitEnergyBar() override;
  void SetupScoutingPhase(const Location& a_location) override;
  void Preload(TownArmyList& a_army, int32_t a_totalCombatTime, int32_t a_totalGoo) override;

  std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const override;
  bool EnergyAlwaysFull() const override;
  void RegisterCombatEvents() override;
  void ShowReplayControls(bool a_show) override;
  void EmitEnergyGain(int32_t a_gain, const FixedVector3& a_position) override;
  void UpdateEnergyDeployment(FixedValue a_amount, bool a_changed, BuildingInstance* a_source) override;
  void ObtainStar(BuildingInstance& a_building) override;
  void ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) override;
  void NewUnitPlaced(CitizenInstance& a_unit) override;
  void CombatConcluded() override;

  void HandleCombatEnding() override;
  void DeactivatePowerButtons() override;
  void OnPvPScoutingConceded() override;
  void SetPvPResults(BattleResultPvP& a_result) override;
  bool OpenPvPMessage(bool a_victory, const std::string& a_townName) override;
  std::shared_ptr<void> ShowSpinner() override;
  void CleanUp() override;
  void DisplayCombatResults(const CombatCompletionState& a_state) override;
  bool IsSummaryActive() const override;
  void WaitForCombatSummaryPanelFade(std::function<void()> a_callback) override;
  void RestartTestDefenses() override;
  void ReturnHomeAfterReplay() override;
};

}  // namespace qorv
