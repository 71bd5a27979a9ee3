#include "simulation/units/BuildingDataTowerSupport.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/CombatProtection.h"
#include "simulation/units/TowerControl.h"

namespace qorv {

QORV_DESCRIBE(BuildingDataTowerSupport) {
  type.Namespace("QorvSim.Common");
  type.Add("SupportedTowerID", &Self::SupportedTowerID).InJson();
}
QORV_DESCRIBE(BuildingDataTowerSupportShieldGenerator) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingDataTowerSupportSatellite) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingDataTowerSupportTeleportDestination) {
  type.Namespace("QorvSim.Common");
}

BuildingDataTowerSupport::~BuildingDataTowerSupport() = default;

int32_t BuildingDataTowerSupport::GetLevel() const {
  return m_linkedData ? m_linkedData->Level() : -1;
}
BuildingInstance* BuildingDataTowerSupport::FindTower() const {
  if (!Game || !Game->CurrentTown) return nullptr;
  const BuildingTileOccupant* found = Game->CurrentTown->Data->Grid->FindBuilding(SupportedTowerID);
  return found ? found->BuildingInstance() : nullptr;
}

// --- Shield generator ---

void BuildingDataTowerSupportShieldGenerator::ProtectTower(BuildingInstance& a_building) {
  BuildingInstance* tower = FindTower();
  if (tower && tower->IsAlive()) CombatProtection::Protect(*tower, a_building);
}
void BuildingDataTowerSupportShieldGenerator::OnStartCombat(BuildingInstance& a_building) {
  ProtectTower(a_building);
  BuildingInstance* tower = FindTower();
  if (tower && tower->TowerControl) tower->TowerControl->View().SpawnPersistantActiveEffects(false);
}
void BuildingDataTowerSupportShieldGenerator::OnEndCombat(BuildingInstance& /*a_building*/) {
  BuildingInstance* tower = FindTower();
  if (!tower) return;
  CombatProtection::Unprotect(*tower);
  if (tower->TowerControl) tower->TowerControl->View().DestroyPersistantActiveEffects(false);
}
void BuildingDataTowerSupportShieldGenerator::OnStunStart(BuildingInstance& a_building) {
  BuildingInstance* tower = FindTower();
  const Ref<Stunned> stun = a_building.StatusEffects()->TryGet<Stunned>();
  if (!tower || !stun) return;
  // Stun the tower for the same time as its shield generator.
  const Ref<ValueProvider> scalable = stun->ScalableDuration();
  tower->StatusEffects()->Add(New<Stunned>(tower, scalable ? scalable->BaseValue() : stun->Duration(), scalable));
}
void BuildingDataTowerSupportShieldGenerator::OnDestruction(BuildingInstance& /*a_building*/,
                                                            TargetableInstance* a_destroyer) {
  if (const Ref<BuildingInstance> tower = FindTower()) {
    CombatProtection::Unprotect(*tower);
    tower->Destroy(false, a_destroyer);
  }
}

// --- Teleport ---

void BuildingDataTowerSupportTeleportDestination::OnDestruction(BuildingInstance& a_building,
                                                                TargetableInstance* a_destroyer) {
  BuildingData::OnDestruction(a_building, a_destroyer);
  if (const Ref<BuildingInstance> tower = FindTower()) tower->Destroy(false, a_destroyer);
}

}  // namespace qorv
