// The attackers and defenders of a town, and the effects of the attackers' crystals.
#include <algorithm>

#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/effects/status/ProtectionEffects.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

Ref<UnitInstance> TownInstance::CreateCombatant(GameInstance& a_game, int32_t a_templateID,
                                                TargetableInstance::BattleSide a_side, int32_t a_level,
                                                bool a_cinematicMode, bool a_ressable, bool a_wandering) {
  Ref<UnitInstance> unit = UnitInstancePool::PopUnit();
  unit->SetData(a_game, a_templateID, a_side, a_level, a_cinematicMode, a_ressable, a_wandering);
  return unit;
}

Ref<CitizenInstance> TownInstance::CreateCombatant(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID,
                                                   bool a_cinematicMode) {
  Ref<CitizenInstance> citizen = UnitInstancePool::PopCitizen();
  citizen->SetData(std::move(a_data), a_game, a_instanceID, a_cinematicMode);
  return citizen;
}

void TownInstance::AddCombatant(Ref<UnitInstance> a_instance, bool a_protectOnSpawn, TargetableInstance* a_source) {
  (a_instance->IsAttacker() ? m_attackers : m_defenders).push_back(a_instance);
  m_targetList.push_back(a_instance);
  a_instance->ParentTemplateID = a_source ? a_source->TemplateID() : 0;
  if (a_source) Game->Combat->NotifyInstanceSpawned(a_instance.Get(), a_source);
  Game->Combat->NotifyInstanceActivate(a_instance.Get());
  if (a_instance->IsAttacker()) {
    const int32_t citizen = a_source ? a_source->TemplateID() : a_instance->TemplateID();
    if (CrystalModificationContainer* crystals = GetAttackerCrystalData(citizen)) {
      a_source ? crystals->ApplyToSpawnedInstance(*a_instance) : crystals->ApplyToInstance(*a_instance);
    }
  }
  a_instance->HP = a_instance->MaxHP();
  if (a_protectOnSpawn) {
    constexpr int32_t c_ticks = 15;
    a_instance->StatusEffects()->Add(New<Invulnerable>(a_instance, c_ticks));
    a_instance->StatusEffects()->Add(New<IgnoreTargetingDirect>(a_instance, c_ticks));
  }
  a_instance->Activate();
  ScreensPort::Get().ShowUnitCount(static_cast<int32_t>(m_attackers.size() + m_defenders.size()));
}

void TownInstance::Remove(UnitInstance& a_unit) {
  const auto isUnit = [&](const auto& a_entry) { return a_entry.Get() == &a_unit; };
  const Ref<UnitInstance> unit(&a_unit);
  std::erase_if(a_unit.IsAttacker() ? m_attackers : m_defenders, isUnit);
  std::erase_if(m_targetList, isUnit);
  std::erase_if(m_activeCitizens, isUnit);
  ScreensPort::Get().ShowUnitCount(static_cast<int32_t>(m_attackers.size() + m_defenders.size()));
}

void TownInstance::RemoveUnits(Units& a_units) {
  while (!a_units.empty()) {
    const Ref<UnitInstance> unit = a_units.front();
    unit->RemoveFromWorld();
    unit->ClearModifiedProperties();  // breaks the reference cycles between its status effects
    // RemoveFromWorld does not do this for units that have already left the world.
    Remove(*unit);
    std::erase(a_units, unit);  // the unit may have changed sides
  }
}
void TownInstance::RemoveBattleUnits() {
  RemoveUnits(m_attackers);
  RemoveUnits(m_defenders);
}

void TownInstance::RemoveAllUnits() {
  RemoveBattleUnits();
  RemoveActiveCitizens();
  // The citizens of the player's town may have spawned while this town was shown.
  if (Game && Game->PlayerTown && Game->PlayerTown != this) Game->PlayerTown->RemoveActiveCitizens();
}

void TownInstance::StopAllUnits() {
  for (const Ref<CitizenInstance>& citizen : m_activeCitizens) citizen->StopAndHideUnit();
  for (const Ref<UnitInstance>& unit : ActiveCombatUnits()) unit->Stop();
}

static UnitInstance* FindByID(const TownInstance::Units& a_units, int32_t a_unitID) {
  const auto found = std::ranges::find(a_units, a_unitID, [](const auto& a_unit) { return a_unit->InstanceID(); });
  return found == a_units.end() ? nullptr : found->Get();
}

UnitInstance* TownInstance::GetAttackerByID(int32_t a_unitID) const {
  return FindByID(m_attackers, a_unitID);
}

UnitInstance* TownInstance::GetDefenderByID(int32_t a_unitID) const {
  return FindByID(m_defenders, a_unitID);
}

TownInstance::Units TownInstance::ActiveCombatUnits() const {
  Units result = m_attackers;
  result.insert(result.end(), m_defenders.begin(), m_defenders.end());
  return result;
}

// --- Crystals ---

bool TownInstance::UnitHasCrystal(int32_t a_unitID, int32_t a_minLevel) const {
  return std::ranges::any_of(Data->AllCitizens, [&](const Ref<CitizenData>& a_citizen) {
    if (!a_citizen || (a_unitID != -1 && a_citizen->TemplateID() != a_unitID) || !a_citizen->CrystalSlotData)
      return false;
    return std::ranges::any_of(a_citizen->CrystalSlotData->CrystalSlots(), [&](const Ref<CrystalInstance>& a_crystal) {
      return a_crystal && a_crystal->Level >= a_minLevel;
    });
  });
}

void TownInstance::InitializeAttackerCrystalData(const std::vector<Ref<CitizenData>>& a_armyList) {
  m_attackerCrystalModificationMap.clear();
  for (const Ref<CitizenData>& citizen : a_armyList) {
    if (!citizen || !citizen->CrystalSlotData) continue;
    const auto crystals = citizen->CrystalSlotData->GetModificationContainer(citizen->TemplateID());
    m_attackerCrystalModificationMap[citizen->TemplateID()] = crystals;
    const UnitTemplate* unit = citizen->Template();
    CombatPower* power = unit ? Game->Combat->FindCombatPower(unit->ActivePowerTID) : nullptr;
    if (power) crystals->ApplyToCombatPower(*power);
    crystals->Init(*Game->Combat);
  }
}

CrystalModificationContainer* TownInstance::GetAttackerCrystalData(int32_t a_citizenID) const {
  const auto found = m_attackerCrystalModificationMap.find(a_citizenID);
  return found == m_attackerCrystalModificationMap.end() ? nullptr : found->second.Get();
}

void TownInstance::ResetAttackerCrystalData() {
  m_attackerCrystalModificationMap.clear();
}

void TownInstance::CleanUpAttackerSetListeners() {
  for (const auto& [citizen, crystals] : m_attackerCrystalModificationMap) crystals->CleanUp(*Game->Combat);
}

}  // namespace qorv
