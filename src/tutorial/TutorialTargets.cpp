#include "tutorial/TutorialTargets.h"

#include <algorithm>

#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMapClientManager.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/WonCrates.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/tutorial/TutorialMissionPanel.h"

namespace qorv {

SceneObject* TutorialTargets::Find(const std::string& a_name) {
  return a_name.empty() ? nullptr : GameObject_Extension::FindOrFindClone(a_name);
}

ArsenalUI* TutorialTargets::Arsenal() {
  ArsenalUI* arsenal = ArsenalUI::Instance();
  return arsenal && arsenal->Running() ? arsenal : nullptr;
}

CrystalInventoryUI* TutorialTargets::Crystals() {
  return ArsenalUI::Instance() ? ArsenalUI::Instance()->CrystalInventory() : nullptr;
}

OpenMeteorUI* TutorialTargets::OpenMeteor() {
  OpenMeteorUI* meteor = Screens::Crates() ? Screens::Crates()->OpenMeteor() : nullptr;
  return meteor && meteor->Running() ? meteor : nullptr;
}

bool TutorialTargets::IsInCombat() {
  const CombatManager* combat = Current::Combat();
  return combat && combat->InCombat();
}

ArsenalTokenEntry* TutorialTargets::InLibrary(int32_t a_id, bool a_isTower) {
  const ArsenalUI* arsenal = Arsenal();
  if (!arsenal) return nullptr;
  if (a_isTower) {
    const TownInstance* town = Current::PlayerTown();
    DefenseTowerUnitData* tower = town ? town->Data->GetTowerDataByID(a_id) : nullptr;
    return tower ? arsenal->GetArsenalTokenEntry(tower) : nullptr;
  }
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_id);
  return unit ? arsenal->GetArsenalTokenEntry(unit.Get()) : nullptr;
}

int32_t TutorialTargets::UnbuiltTowerSlot() {
  const TownInstance* town = Current::PlayerTown();
  for (int32_t slot = 0; town && slot < town->GetTowerSlotCount(); ++slot) {
    const int32_t id = town->GetDefenseTowerBySlotIndex(slot);
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(id);
    if (!tower || !town->CanAffordBuildingPlacementCost(*tower)) continue;
    if (town->Data->Grid->FindTowerCopies(id).empty()) return slot;
  }
  return -1;
}

SceneObject* TutorialTargets::CrystalSlot(int32_t a_unitID, int32_t a_slot) {
  const ArsenalUI* arsenal = Arsenal();
  const CrystalInventoryUI* crystals = arsenal ? arsenal->CrystalInventory() : nullptr;
  if (!crystals || !crystals->UnitPanel()) return nullptr;
  for (const auto& node : crystals->UnitPanel()->Entries()) {
    const CitizenData* unit = node->Entry ? node->Entry->Citizen() : nullptr;
    if (!unit || unit->TemplateID() != a_unitID) continue;
    if (const EquippedCrystalEntry* slot = node->Entry->GetCrystalSlot(a_slot)) return &slot->Owner();
  }
  return nullptr;
}

BattleSquadPanel* TutorialTargets::ArmyBar() {
  return Screens::Fight() ? Screens::Fight()->ArmyBar() : nullptr;
}
BattleSquadEntry* TutorialTargets::InArmyBar(int32_t a_citizenID) {
  const BattleSquadPanel* bar = ArmyBar();
  if (!bar) return nullptr;
  for (const Ref<BattleSquadEntry>& entry : bar->Entries()) {
    if (entry && entry->GetCitizenData() && entry->GetCitizenData()->TemplateID() == a_citizenID) return entry.Get();
  }
  return nullptr;
}

UnitInstance* TutorialTargets::Fighter(int32_t a_unitID) {
  const TownInstance* town = Current::Town();
  if (!town) return nullptr;
  for (const TownInstance::Units* side : {&town->Attackers(), &town->Defenders()}) {
    const auto found = std::ranges::find(*side, a_unitID, [](const auto& a_unit) { return a_unit->TemplateID(); });
    if (found != side->end()) return found->Get();
  }
  return nullptr;
}

RegionMap* TutorialTargets::OpenRegionMap() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isOpen = map && map->WorldMapState() == WORLDMAP_STATE::OPEN_REGION && map->CurrentRegion();
  return isOpen ? map->CurrentRegion()->RegionMap() : nullptr;
}

CrystalInventoryEntry* TutorialTargets::InInventory(int32_t a_slot, Enums::RARITY a_rarity,
                                                    Enums::CrystalModifierCategory a_category,
                                                    Enums::CrystalModifierType a_type) {
  const CrystalInventoryPanel* panel = Crystals() ? Crystals()->InventoryPanel().Get() : nullptr;
  if (!panel) return nullptr;
  for (const auto& node : panel->Entries()) {
    const CrystalInstance* crystal = node->Entry ? node->Data() : nullptr;
    if (!crystal) continue;
    if (a_slot >= 1 && crystal->AttributeData->Slot != a_slot) continue;
    if (a_rarity != Enums::RARITY::NONE && crystal->AttributeData->Rarity != a_rarity) continue;
    if (Changes(*crystal, a_category, a_type)) return node->Entry.Get();
  }
  return nullptr;
}
bool TutorialTargets::Changes(const CrystalInstance& a_crystal, Enums::CrystalModifierCategory a_category,
                              Enums::CrystalModifierType a_type) {
  const Ref<CrystalPropertyModifier> first = a_crystal.GetPrimaryPropertyModifier();
  return first && first->Category() == a_category && first->ModifierType() == a_type;
}

std::optional<Vector3> TutorialTargets::DeploymentZone() {
  const TownInstance* town = Current::Town();
  const DeploymentZoneContainer* zones = town ? town->Data->DeploymentZones.Get() : nullptr;
  if (!zones || zones->m_initialZones.empty() || !zones->m_initialZones.front()) return std::nullopt;
  constexpr float c_halfTile = 5.5f;
  const Rectangle& tiles = zones->m_initialZones.front()->m_rectangle;
  return Vector3(static_cast<float>(tiles.Left() + tiles.Right()) * c_halfTile, 0,
                 static_cast<float>(tiles.Top() + tiles.Bottom()) * c_halfTile);
}

static Routine MovePanelCR(Ref<TutorialMissionPanel> a_panel) {
  co_await EndOfFrame();
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (a_panel && bar) a_panel->Owner().SetOrder(bar->Owner().Order());
}
TutorialMissionPanel* TutorialTargets::MakeMissionPanel() {
  TutorialMissionPanel* panel =
      TutorialManager::HasInstance() ? TutorialManager::Instance()->InstantiateMissionPanel() : nullptr;
  if (panel) Runnable::Run(MovePanelCR(panel), "WaitForEndOfFrameToMovePanel");
  return panel;
}

}  // namespace qorv
