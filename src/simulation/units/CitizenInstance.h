// A citizen as a unit. In the peaceful town it wanders from road to road. In the army it fights like any other unit.
// Its template, level and health come from CitizenData.
#pragma once

#include "simulation/units/UnitInstance.h"

namespace qorv {

class CitizenData;

class CitizenInstance : public UnitInstance {
  QORV_TYPE(CitizenInstance, UnitInstance)
 public:
  static constexpr int32_t CITIZEN_BASE_TID = 1243850994;
  static constexpr int32_t CITIZEN_ANALYZER_BASE_TID = 1736823601;
  static constexpr int32_t WALL_SCHEDULE_TICK = 15;

  CitizenInstance();
  CitizenInstance(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID, bool a_cinematicMode);
  ~CitizenInstance() override;

  // If a_instanceID is negative, the template id is used instead.
  void SetData(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID, bool a_cinematicMode);

  Ref<CitizenData> Data;

  std::string Name() const;
  std::string ShortBio() const;
  bool IsNew() const;
  void SetIsNew(bool a_isNew);

  // True if the citizen fights. Otherwise it walks on roads and can pass all gates.
  bool CombatMode() const { return m_combatMode; }
  void SetCombatMode(bool a_combatMode);
  void EnterCombatMode();
  bool IsInCombatMode() const { return m_combatMode; }  // hides UnitInstance::IsInCombatMode, which checks the battle
  // Searches for a target if there is none.
  const TargetInfo& GetInitialTarget();

  // --- UnitInstance overrides ---
  int32_t BaseMaxHP() const override;
  int32_t TemplateID() const override;
  int32_t Level() const override;
  StatusEffectSet* StatusEffects() const override;
  void RemoveFromWorld() override;
  void Reset() override;
  FixedValue MoveSpeed() const override;
  int32_t TicksUntilScheduleCheck() const override;
  bool UseRoadsWhenPathing() const override;
  int32_t BasePrefabTID() const override { return CITIZEN_BASE_TID; }
  std::string ObjectName() const override { return "Citizen: " + DebugName(); }
  bool UseCombatAnims() const override { return m_combatMode; }
  std::string GenerateDebugName() const override;
  FixedVector3 GetDefaultSpawnPoint() override { return FixedVector3::ZERO; }
  bool CreateGameObject(UnitView& a_view) override;
  void StopAndHideUnit() override;
  void ReportUnitDeath(TargetableInstance* a_source) override;
  void UpdateSchedule() override;
  BehaviourNode MainLogic() override;
  BehaviourNode Loiter();
  BehaviourNode GoToWork();

  // --- View ---
  CitizenView* CitizenRenderBehavior() const;  // null if the view is no CitizenView
  void ShowNewQuestPrompt();
  void HideQuestPrompt();
  void OnCitizenRestart();
  // Returns the asset id of the model for the current place, or 0 if there is none.
  int32_t ChooseModel(const UnitTemplate& a_template, bool a_forceTownPrefab, bool a_allowNonCitizen) const;
  // Adds the citizen as an invisible unit, which is only used to find out what it would attack.
  void CreateCitizenAnalyzer();

 private:
  void ShowNoState();

  Ref<StatusEffectSet> m_citizenStatusEffects;
  bool m_combatMode = false;
};

}  // namespace qorv
