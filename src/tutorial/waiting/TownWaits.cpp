/*
 * Lets a tutorial wait for results in the town and on the maps, and has a crystal equipped on
 * behalf of the player. Placing a building and entering a region map are learned from events,
 * which Start subscribes to and CleanUp must release. The unlocking of map markers is polled on
 * nodes gathered in Start. Equipping sends a request whose answer arrives through a callback, so
 * that step also has to tell a current answer from one that belongs to an earlier run.
 */
#include "tutorial/waiting/TownWaits.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "client/world/MapMarker.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/RegionData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/crystals/CrystalManager.h"

namespace qorv {

QORV_DESCRIBE(PlaceBuildingAction) {}
QORV_DESCRIBE(RegionMapEnteredAction) {
  QORV_FIELDS(m_regionID);
}
QORV_DESCRIBE(WaitForRegionMapMarkersUnlockAction) {}
QORV_DESCRIBE(EquipArtifactToUnitAction) {
  QORV_FIELDS(m_slotNum, m_rarity, m_modCat, m_modType, m_citID);
}

// Starts only while the player is already moving a building, so the placement that follows is the
// one waited for.
bool PlaceBuildingAction::CanStart() {
  const InputManager* input = InputManager::Instance();
  return input && input->IsMovingBuilding();
}
void PlaceBuildingAction::Start() {
  InputManager::BuildingPlaced.Add(this, &PlaceBuildingAction::OnBuildingPlaced);
  m_buildingPlaced = false;
}
void PlaceBuildingAction::CleanUp() {
  m_buildingPlaced = false;
  // The event belongs to the class, not to an instance, so it can be released even if the
  // InputManager is gone.
  InputManager::BuildingPlaced.Remove(this, &PlaceBuildingAction::OnBuildingPlaced);
}

// --- Maps ---

bool RegionMapEnteredAction::CanStart() {
  return WorldMapClientManager::HasInstance();
}
void RegionMapEnteredAction::Start() {
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  // Just subscribes and does not look at the current map, so a region map that is already open
  // does not count until the event comes again.
  if (map) map->MapOpenedEvent.Add(this, &RegionMapEnteredAction::OnMapOpened);
}
void RegionMapEnteredAction::OnMapOpened() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const RegionInstance* region = map ? map->CurrentRegion() : nullptr;
  // Evaluated anew at each event, so opening another map later turns the flag off again. An
  // m_regionID of -1 accepts any region; with 7, opening region 5 gives false and opening region 7
  // gives true. The world map itself does not count, because the state must be OPEN_REGION.
  m_regionMapEntered = region && region->Data() && map->WorldMapState() == WORLDMAP_STATE::OPEN_REGION &&
                       (m_regionID == -1 || region->Data()->m_templateID == m_regionID);
}
void RegionMapEnteredAction::CleanUp() {
  m_regionMapEntered = false;
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  // The map manager may have gone since Start, and the subscription with it, so the instance is
  // fetched and tested again.
  if (map) map->MapOpenedEvent.Remove(this, &RegionMapEnteredAction::OnMapOpened);
}

WaitForRegionMapMarkersUnlockAction::WaitForRegionMapMarkersUnlockAction() = default;
WaitForRegionMapMarkersUnlockAction::~WaitForRegionMapMarkersUnlockAction() = default;

bool WaitForRegionMapMarkersUnlockAction::CanStart() {
  // Waits for the loading screen to go, so that the markers are not judged before the map can be
  // seen.
  return !LoadingScreen::IsShown() && TutorialTargets::OpenRegionMap();
}
void WaitForRegionMapMarkersUnlockAction::Start() {
  const RegionMap* map = TutorialTargets::OpenRegionMap();
  if (map) m_poiNodes = map->POINodes();
}
StatefulAction::ActionResult WaitForRegionMapMarkersUnlockAction::CheckResult(GameInstance*) {
  // One marker that is still unlocking keeps the step waiting. Nodes that were destroyed or have
  // no marker count as finished, and an empty list succeeds at once.
  const bool isUnlocking = std::ranges::any_of(m_poiNodes, [](const Ref<POINode>& a_node) {
    return a_node && a_node->Marker() && a_node->Marker()->Unlocking();
  });
  return isUnlocking ? InProgress : Succeeded;
}
void WaitForRegionMapMarkersUnlockAction::CleanUp() {
  m_poiNodes.clear();
}

// --- Crystals ---

EquipArtifactToUnitAction::EquipArtifactToUnitAction() = default;
EquipArtifactToUnitAction::~EquipArtifactToUnitAction() = default;

// Finds the citizen first and then the first crystal that fits the slot, the rarity and the
// modifier together. Both are kept for Start, so the request concerns exactly what was checked
// here.
bool EquipArtifactToUnitAction::CanStart() {
  const PlayerData* player = PlayerData::Current();
  m_citData = player ? player->Town->GetCitizenDataByID(m_citID) : nullptr;
  if (!m_citData) return false;
  const auto& crystals = player->Info->CrystalInventory->AllCrystals();
  const auto found = std::ranges::find_if(crystals, [this](const Ref<CrystalInstance>& a_crystal) {
    const CrystalAttributeData& attributes = *a_crystal->AttributeData;
    return attributes.Slot == m_slotNum && attributes.Rarity == m_rarity &&
           TutorialTargets::Changes(*a_crystal, m_modCat, m_modType);
  });
  m_crystal = found != crystals.end() ? *found : nullptr;
  return m_crystal != nullptr;
}
void EquipArtifactToUnitAction::Start() {
  m_result = InProgress;
  if (!m_crystal || !m_citData) return;
  // The callback holds a Ref to the step, which keeps it alive until the answer comes, and a copy
  // of the run number from the time of the request.
  const auto onAnswered = [self = Ref<EquipArtifactToUnitAction>(this), run = m_run](bool a_isEquipped) {
    // CleanUp raises m_run, so a late answer is dropped. If the request was made in run 3 and
    // CleanUp has made it 4, the numbers differ and m_result of the new run stays untouched.
    if (self->m_run == run) self->m_result = a_isEquipped ? Succeeded : Failed;
  };
  CrystalManager::Get().RequestEquipCrystal(m_crystal.Get(), m_citData->CrystalSlotData.Get(), onAnswered, nullptr);
}
void EquipArtifactToUnitAction::CleanUp() {
  m_crystal = nullptr;
  m_citData = nullptr;
  m_result = InProgress;
  ++m_run;
}

}  // namespace qorv
