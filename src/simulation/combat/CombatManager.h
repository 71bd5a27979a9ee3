// The one combat of the game, used for every battle: scouting, the fight against the clock, and its end. It owns what
// acts in a battle without standing in the town, counts energy, stars and hit points, and tells effects and screens
// what happens.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/status/PropertyModifier.h"

namespace qorv {

class BuildingInstance;
class CombatEffect;
class CombatEffectContainer;
class CombatEffectParticipant;
class CombatPower;
class CombatPowerContainer;
class GameInstance;
class LogSubSystem;
class StatusEffectSet;
class TargetableInstance;
class UnitInstance;

class CombatManager : public Object {
  QORV_TYPE(CombatManager, Object)
 public:
  enum class Stage : int32_t { OutOfCombat, PreCombat, CombatUnderWay, PostCombat };
  // A set of bits: the parts of the tick that run.
  enum class UpdateFlags : int32_t { None, Timer, Goo, All };

  static constexpr int32_t DEFAULT_MAX_STARS = 3;
  static constexpr int32_t MAX_GOO = 10;
  static LogSubSystem& SubSys;
  // Switched by the console.
  static bool s_damageEnabled;
  static bool s_floatingTextEnabled;
  static bool s_cinematicsEnabled;

  CombatManager();
  ~CombatManager() override;

  GameInstance* Game = nullptr;
  Stage CurrentStage = Stage::OutOfCombat;
  bool InCombat() const { return CurrentStage == Stage::CombatUnderWay; }
  void SetStage(Stage a_stage);

  const Location& LastCombatLocation() const { return m_location; }
  Location::LOCATIONTYPE LastCombatLocationType() const { return m_location.Type; }
  bool IsReplay() const { return m_location.Type == Location::LOCATIONTYPE::REPLAY; }
  bool IsInCombatType(Location::LOCATIONTYPE a_type) const { return InCombat() && m_location.Type == a_type; }

  // --- Energy, time, stars and the hit points of the town ---
  FixedValue Goo;
  int32_t RemainingCombatTicks = 0;
  int32_t StarsAwarded = 0;
  int32_t MaxStars = 0;
  int32_t MinVictoryStars = 0;
  int32_t SurvivingBuildings = 0;
  bool BuildingDestructionOutOfSync = false;  // a building fell in another tick than the replay expects
  bool IsVictory() const { return StarsAwarded >= MinVictoryStars; }
  ScalableFixedValuePropertyModifier& GooRateModifier() { return m_gooRateModifier; }
  // Each tells whether it changed anything.
  bool DeductGoo(int32_t a_cost);
  bool AddGoo(int32_t a_amount);
  int32_t RemainingTownHealthPercent() const;
  void CombatTimerAdjust(int32_t a_ticks) { RemainingCombatTicks += a_ticks; }
  static int32_t TOTAL_COMBAT_TIME();  // in seconds, with all that stars add
  // Not for walls.
  void ReportBuildingDestroyed(BuildingInstance& a_building, TargetableInstance* a_source);
  void ReportBuildingDamage(BuildingInstance& a_building, int32_t a_damageAmount);
  void AddTempBuilding(Ref<BuildingInstance> a_building);
  void UpdateCombatTownHPBuildingAdded(BuildingInstance& a_instance, int32_t a_amount, bool a_newBuilding);

  // --- What acts on the battle itself ---
  StatusEffectSet& CombatStatusEffects();
  CombatPowerContainer& Powers();
  Ref<CombatEffectContainer> m_combatEffects;
  void AddCombatEffect(Ref<CombatEffect> a_effect);  // it runs from its container's next step on

  CombatPower* FindCombatPower(int32_t a_templateID) const;  // of this battle; may be none

  // Each participant gets the next number. The numbers are part of the battle.
  int32_t GetNextCombatEffectID() { return m_nextCombatEffectID++; }
  void ResetCombatEffectID() { m_nextCombatEffectID = 0; }
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant();
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant(TargetableInstance* a_target,
                                                                TargetableInstance* a_source);
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant(CombatPower* a_power);

  // --- What happens; participants are made only for events that somebody listens to ---
  using CombatEvent = Event<CombatEffectParticipant&>;
  Event<Stage> OnCurrentStageChanged;
  Event<bool> OnCombatStarted;
  Event<BuildingInstance*> OnBuildingAdded;
  Event<UnitInstance*> OnUnitDeployed;
  Event<int32_t> OnDamageChange;  // the town's health in percent
  CombatEvent OnInstanceActivate;
  CombatEvent OnInstanceAttack;
  CombatEvent OnUnitDeath;
  CombatEvent OnBuildingDestroyed;
  CombatEvent OnInstanceSpawned;
  CombatEvent OnCombatPowerUsed;

  void NotifyInstanceActivate(TargetableInstance* a_instance);
  void NotifyInstanceAttack(TargetableInstance* a_attacker, TargetableInstance* a_target);
  void NotifyInstanceSpawned(TargetableInstance* a_spawn, TargetableInstance* a_source);
  void NotifyCombatPowerUsed(CombatPower* a_power);
  void NotifyUnitDeath(TargetableInstance* a_target, TargetableInstance* a_source);
  void ReportAttackingUnitDeath(UnitInstance& a_unit, TargetableInstance* a_source);
  void ReportDefenderDeath(UnitInstance& a_unit, TargetableInstance* a_source);
  void ReportCitizenDeath(UnitInstance& a_citizen, TargetableInstance* a_source);

 private:
  Location m_location;
  Ref<StatusEffectSet> m_combatStatusEffects;
  Ref<CombatPowerContainer> m_powers;
  ScalableFixedValuePropertyModifier m_gooRateModifier;
  int32_t m_nextCombatEffectID = 0;
  int32_t m_precombatTownHP = 0;
  int32_t m_currentTownHP = 0;
  bool m_healthChanged = false;
  std::vector<Ref<BuildingInstance>> m_tempBuildings;
  std::unordered_map<int32_t, int32_t> m_unitsKilled;  // citizens, by unit template id
};

}  // namespace qorv
