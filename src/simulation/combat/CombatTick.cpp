// CombatManager: the logic tick of a fight, with energy, time, stars, town health and the end conditions.
#include <algorithm>

#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/status/ModifierEffects.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"

namespace qorv {

static constexpr FixedValue c_fullEnergy{TownDataManager::MAX_GOO};

void CombatManager::LogicUpdate() {
  constexpr int32_t c_checkInterval = 30;
  if (ClientPort::Get().ReconnectingPlayer()) return;
  m_combatStatusEffects->UpdateTick();
  if (UpdateCombatTimer()) {
    ++m_combatDuration;
    ++m_combatTime;
    ++m_checkTime;
    CombatTimer->Tick();
    --RemainingCombatTicks;
  }
  RenewEnergy();

  const bool isOver = MetEndCombatCondition();
  if ((m_checkTime <= c_checkInterval && !isOver) || !InCombat()) return;
  if (std::exchange(m_healthChanged, false)) {
    m_townHealth = RemainingTownHealthPercent();
    OnDamageChange.Raise(m_townHealth);
  }
  if (isOver) {
    EndCombat(BailOutOfCombat);
    BailOutOfCombat = false;
  }
  m_checkTime = 0;
}

bool CombatManager::MetEndCombatCondition() const {
  return StarsAwarded == MaxStars || BailOutOfCombat || RemainingCombatTicks < 1 || SurvivingBuildings == 0;
}

// --- Energy ---

void CombatManager::RenewEnergy() {
  const bool isChanged = UpdateGooBar() && Goo < c_fullEnergy;
  if (isChanged) {
    Goo = std::min(c_fullEnergy, Goo + m_gooRateModifier.ModifyBaseValue(m_gooFrameIncrement));
    if (CombatHudPort::Get().EnergyAlwaysFull()) Goo = c_fullEnergy;
  }
  CombatHudPort::Get().UpdateEnergyDeployment(Goo, isChanged, nullptr);
}

bool CombatManager::DeductGoo(int32_t a_cost) {
  if (Goo <= FixedValue::ZERO) return false;
  Goo = std::max(FixedValue::ZERO, Goo - FixedValue(a_cost));
  return true;
}
bool CombatManager::AddGoo(int32_t a_amount) {
  if (Goo >= c_fullEnergy) return false;
  Goo = std::min(c_fullEnergy, Goo + FixedValue(a_amount));
  return true;
}
void CombatManager::AddGoo(BuildingInstance& a_source, int32_t a_amount) {
  const bool isChanged = AddGoo(a_amount);
  CombatHudPort::Get().UpdateEnergyDeployment(Goo, isChanged, &a_source);
}
void CombatManager::ModifyGooRechargeRate(BuildingInstance& a_source, FixedValue a_multiplier, int32_t a_duration) {
  m_combatStatusEffects->Add(New<qorv::ModifyGooRechargeRate>(&a_source, a_duration, a_multiplier, this));
}

// --- Time ---

void CombatManager::AddTime(BuildingInstance& a_source, int32_t /*a_ticks*/) {
  const int32_t bonus = m_combatRules->StarDestroyTimeRewardTicks();
  m_combatTime -= bonus;
  RemainingCombatTicks += bonus;
  CombatHudPort::Get().ObtainTime(a_source, m_combatRules->m_starBuildingTimeAdded, bonus);
}
void CombatManager::CombatTimerAdjust(int32_t a_ticks) {
  if (CombatTimer) CombatTimer->Adjust(a_ticks);
  RemainingCombatTicks += a_ticks;
}

// --- Buildings ---

void CombatManager::ReportBuildingDestroyed(BuildingInstance& a_building, TargetableInstance* a_source) {
  --SurvivingBuildings;
  if (a_building.Data->StarBuilding()) {
    StarsAwarded += a_building.Data->StarValue();
    CombatHudPort::Get().ObtainStar(a_building);
    if (StarsAwarded < MaxStars) RewardStar(a_building);
  }
  if (OnBuildingDestroyed.Has()) {
    OnBuildingDestroyed.Raise(*CreateNewCombatEffectParticipant(&a_building, a_source));
  }
}
void CombatManager::RewardStar(BuildingInstance& a_building) {
  if (!m_combatRules) return;
  if (m_combatRules->m_starBuildingTimeAdded != 0) AddTime(a_building, m_combatRules->StarDestroyTimeRewardTicks());
  if (m_combatRules->m_starBuildingEnergyAdded != 0) AddGoo(a_building, m_combatRules->m_starBuildingEnergyAdded);
  if (const auto* regen = m_combatRules->StarBuildingEnergyRegen()) {
    const FixedValue ticks = regen->m_duration * InputRecorder::COMBAT_FRAME_RATE;
    ModifyGooRechargeRate(a_building, regen->m_multipier, ticks.ToInt());
  }
}

void CombatManager::ReportBuildingDamage(BuildingInstance& /*a_building*/, int32_t a_damageAmount) {
  m_currentTownHP -= a_damageAmount;
  m_healthChanged = true;
}
int32_t CombatManager::RemainingTownHealthPercent() const {
  if (m_precombatTownHP == 0) return 0;
  const float percent = static_cast<float>(m_currentTownHP) * 100.0f / static_cast<float>(m_precombatTownHP);
  return std::clamp(FixedValue::Truncate(percent), 0, 100);
}

void CombatManager::AddTempBuilding(Ref<BuildingInstance> a_building) {
  m_tempBuildings.push_back(a_building);
  Game->Input->SetReplayDeathFrame(*a_building);
  UpdateCombatTownHPBuildingAdded(*a_building, a_building->HP, true);
}
void CombatManager::UpdateCombatTownHPBuildingAdded(BuildingInstance& a_instance, int32_t a_amount,
                                                    bool a_newBuilding) {
  if (a_amount < 0) return;
  if (a_newBuilding) m_precombatTownHP += a_amount;
  m_currentTownHP += a_amount;
  ++SurvivingBuildings;
  OnBuildingAdded.Raise(&a_instance);
}

// --- Deployment ---

Ref<CitizenInstance> CombatManager::DeployCitizen(FixedVector3 a_townPos, Ref<CitizenData> a_citizen,
                                                  int32_t a_townID) {
  if (!a_citizen) return nullptr;
  const Ref<CitizenInstance> unit = TownInstance::CreateCombatant(std::move(a_citizen), *Game, a_townID, false);
  unit->AddToWorld(a_townPos);
  unit->TurnToFaceTargetInstantly(FixedVector3::ZERO);
  unit->EnterCombatMode();
  Game->CurrentTown->AddCombatant(unit, true, nullptr);
  const int32_t cost = unit->Template() ? unit->Template()->DeploymentCost : 0;
  m_usedEnergy += cost;
  Powers().RegisterCitizenWithPower(*unit);
  CombatHudPort::Get().NewUnitPlaced(*unit);
  AnalyticsPort::Get().UnitDeployed(*unit);
  OnUnitDeployed.Raise(unit.Get());
  if (IsReplay()) DeductGoo(cost);  // in a live battle, the HUD has already deducted it
  return unit;
}

BattleRecord::VerifyResult CombatManager::Verify(const BattleRecord& a_record) const {
  return StarsAwarded == a_record.m_starsAwarded ? BattleRecord::VerifyResult::Passed
                                                 : BattleRecord::VerifyResult::Fail_StarsMismatch;
}

}  // namespace qorv
