/*
 * Estimates how many units, effects and buildings a battle can need at once and fills the object
 * pools with them. The army, monsters, buildings and powers are asked in turn for what they
 * create, and they report it through TrackUnit, TrackFX and TrackSpawnedBuilding. These calls
 * collect limits and owners, from which the final counts are computed once the search is over.
 * Units come before effects there, because the number of effects depends on the number of units
 * that own them.
 */
#include "client/combat/CombatPreloader.h"

#include <algorithm>
#include <cstdlib>

#include "client/combat/TargetIndicatorManager.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "foundation/collections/StableSort.h"
#include "localisation/LocalizationText.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/POIObject.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

// The same ids as in CombatIconDisplay. They must stay equal, or the pools filled here are not the
// ones that the icons are taken from.
static constexpr int32_t STATUS_ICON_CONTAINER_TID = 1199966392;
static constexpr int32_t STATUS_EFFECT_INDICATOR_TID = 1205130065;

static Ref<UnitTemplate> FindUnit(int32_t a_templateID) {
  return UnitManager::Get().FindUnit(a_templateID);
}
// Takes 64 bits, so that callers can multiply first and limit afterwards. Only the upper end is
// limited.
static int32_t Cap(int64_t a_count) {
  return static_cast<int32_t>(std::min<int64_t>(a_count, CombatPreloader::MAX_PRELOAD_COUNT));
}
// Returns an empty value for an unknown key. Unlike operator[], it adds no entry, so it works in
// const methods and during loops over the same map.
template <class Key, class Value>
static Value CountOf(const std::map<Key, Value>& a_counts, const Key& a_key) {
  const auto found = a_counts.find(a_key);
  return found == a_counts.end() ? Value() : found->second;
}
static void AddOwner(CombatPreloader::Owners& a_owners, IPreloadedAssetOwner* a_owner) {
  if (std::ranges::find(a_owners, a_owner) == a_owners.end()) a_owners.push_back(a_owner);
}

CombatPreloader& CombatPreloader::Instance() {
  // Never deleted, so it can still be used while other static objects are destroyed at exit.
  static CombatPreloader& preloader = *new CombatPreloader();
  return preloader;
}

void CombatPreloader::PreloadCombatObjects(TownArmyList& a_army, InputManager* a_inputManager, CombatHUDUI*,
                                           int32_t a_totalCombatTime, int32_t a_totalGoo) {
  const GameInstance* game = Current::Game();
  // Without a town the counts of the previous battle stay as they are and nothing is filled.
  if (!game || !game->CurrentTown) return;
  GatherPreloadStats(a_army, *game->CurrentTown, a_totalCombatTime, a_totalGoo);
  PreloadObjectsIntoPool(*game->CurrentTown);
  PreloadInputManager(a_inputManager);
  PreloadAttackerHUD();
}

void CombatPreloader::Reset() {
  *this = CombatPreloader();
}

void CombatPreloader::ClearPools() {
  // Takes the ids from the last calculation, so it has to run before Reset or a new
  // GatherPreloadStats. Only pools of effects are unloaded, not those of units.
  for (const auto& [tid, entry] : m_fxCounts) GameObjectPool::UnloadPool(tid, true);
}

int32_t CombatPreloader::ActivateCount(int32_t a_power) const {
  return CountOf(m_powerActivateCounts, a_power);
}
int32_t CombatPreloader::TotalTowers() const {
  int32_t total = 0;
  for (const auto& [tid, count] : m_towerCounts) total += count;
  return total;
}

// --- Calculation. Each step uses the results of the previous ones ---

void CombatPreloader::GatherPreloadStats(const TownArmyList& a_army, const TownInstance& a_town,
                                         int32_t a_totalCombatTime, int32_t a_totalGoo) {
  // The steps below add to counters and keep maxima, so numbers left from an earlier battle would
  // raise the new ones.
  Reset();
  // Both totals must be set before the steps: CountArmy divides m_totalGoo by the cost of each
  // unit.
  m_totalCombatTime = a_totalCombatTime;
  m_totalGoo = a_totalGoo;

  CountArmy(a_army, a_town);
  for (const auto& [tid, count] : m_citizenCounts) {
    if (const Ref<UnitTemplate> unit = FindUnit(tid)) unit->GatherPreloadStats(*this);
  }
  CountMonsters(a_town);
  CountBuildings(a_town);
  // Comes before the walk over pending units, because the effects of powers get this object too
  // and may track further units.
  CountPowers();
  WalkPendingUnits();
  CountSpawnedBuildings();
  // Must precede ComputeFXCounts, where CopiesOf reads the finished preload counts of units.
  ComputeUnitCounts();
  ComputeFXCounts();
}

void CombatPreloader::CountArmy(const TownArmyList& a_army, const TownInstance& a_town) {
  constexpr int32_t c_suicidalGoo = 10;  // suicidal units die before more of them can be deployed
  for (int32_t seat = 0; seat < a_army.NumSeats(); ++seat) {
    const int32_t tid = a_army.GetOccupant(seat);
    const Ref<UnitTemplate> unit = tid >= 1 ? FindUnit(tid) : nullptr;
    if (!unit) continue;
    // At least 1, so that a free unit does not cause a division by zero.
    const int32_t cost = std::max(unit->DeploymentCost, 1);
    CitizenCount& count = m_citizenCounts[tid];
    // With 100 goo and a cost of 8 this gives 12 + 1 = 13. A unit in two seats writes the same
    // numbers twice and is not doubled.
    count.m_maxSpawnable = m_totalGoo / cost + 1;
    // A suicidal unit that costs 4 gets 10 / 4 + 1 = 3 copies, however much goo there is.
    // m_maxSpawnable keeps the full number, because it counts deployments over the whole battle,
    // not copies at one time.
    count.m_preloadCount = Cap(unit->IsSuicidal ? c_suicidalGoo / cost + 1 : count.m_maxSpawnable);
    if (CrystalModificationContainer* crystals = a_town.GetAttackerCrystalData(tid))
      crystals->GatherPreloadStats(*this);
  }
}

void CombatPreloader::CountMonsters(const TownInstance& a_town) {
  for (const Ref<POIMonsterGroup>& group : a_town.Data->Monsters) {
    const Ref<UnitTemplate> unit = group ? FindUnit(group->TemplateID) : nullptr;
    if (!unit) continue;
    int32_t& count = m_unitCounts[group->TemplateID].m_preloadCount;
    // Group sizes are stored as negative numbers, and the largest group wins: groups of 3 and 5
    // lead from 0 to -3 and then to -5. CopiesOf removes the sign. ComputeUnitCounts later writes
    // its own result over this value.
    count = std::min(count, -group->Count());
    unit->GatherPreloadStats(*this);
  }
}

void CombatPreloader::CountBuildings(const TownInstance& a_town) {
  for (const Ref<BuildingInstance>& building : a_town.Buildings()) {
    const BuildingTemplate* type = building->Template();
    // Defence buildings without tower data are left out, because the loop below asks the tower
    // data for its effects and units.
    if (type && type->IsDefenseBuilding() && dynamic_cast<const TowerDataTemplate*>(type)) {
      ++m_towerCounts[type->TemplateID];
    }
    if (building->Data->StarBuilding()) ++m_starBuildingCounts;
  }
  // Runs after the count, so each type is asked once, however many towers of it stand in the town.
  // The calls may report spawned buildings, but these go to a separate list and do not change this
  // map.
  for (const auto& [tid, count] : m_towerCounts) {
    if (const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(tid)) {
      tower->GatherPreloadStats(*this);
    }
  }
}

// Sorts a power after the powers in its m_dependentPowers, because its count depends on theirs.
static int ComparePowers(const Ref<CombatPowerTemplate>& a_left, const Ref<CombatPowerTemplate>& a_right) {
  const auto lists = [](const CombatPowerTemplate& a_power, const CombatPowerTemplate& a_other) {
    return std::ranges::find(a_power.m_dependentPowers, a_other.m_templateID) != a_power.m_dependentPowers.end();
  };
  // Positive if the left power lists the right one and so must follow it, negative in the opposite
  // case. Two powers that list each other, or neither, give 0.
  return int{lists(*a_left, *a_right)} - int{lists(*a_right, *a_left)};
}

void CombatPreloader::CountPowers() {
  std::vector<Ref<CombatPowerTemplate>> powers;
  for (const auto& [tid, count] : m_citizenCounts) {
    // Not checked for null, because CountArmy adds only ids for which a unit was found.
    const Ref<UnitTemplate> unit = FindUnit(tid);
    Ref<CombatPowerTemplate> power = CombatPowerManager::Get().FindActivePower(unit->ActivePowerTID);
    if (power) powers.push_back(std::move(power));
  }
  StableSort(powers, ComparePowers);
  for (const Ref<CombatPowerTemplate>& power : powers) {
    for (const Ref<CombatEffectLevelData>& effect : power->m_effectLevelData) {
      if (effect) effect->GatherPreloadStats(*this, *power, -1);
    }
    // A power without cooldown data counts as 0 activations. CopiesOf then returns 0 for it as an
    // owner.
    const bool hasCooldown = !power->m_powerCooldownInfo.empty() && power->m_powerCooldownInfo[0];
    // Stored inside the loop, so that powers later in the order can read it through ActivateCount.
    m_powerActivateCounts[power->m_templateID] =
        hasCooldown ? power->m_powerCooldownInfo[0]->ComputeActivateCount(*this) : 0;
  }
}

void CombatPreloader::WalkPendingUnits() {
  while (!m_pendingTrackedUnits.empty()) {
    // The list is taken out first, because GatherPreloadStats may append to it through TrackUnit,
    // which would break a loop over it. The outer loop ends even if unit A summons B and B summons
    // A: TrackUnit queues an id only when it is new.
    const std::vector<Ref<UnitTemplate>> units = std::exchange(m_pendingTrackedUnits, {});
    for (const Ref<UnitTemplate>& unit : units) unit->GatherPreloadStats(*this);
  }
}

void CombatPreloader::CountSpawnedBuildings() {
  BuildingManager& buildings = BuildingManager::Get();
  // Units of spawned buildings are counted, but not searched for further objects: a building can spawn its own type.
  const std::vector<SpawnedBuildingData> spawned = m_spawnedBuildings;
  for (const SpawnedBuildingData& building : spawned) {
    if (const Ref<BuildingAppearanceTemplate> look = buildings.GetAppearanceTemplate(building.m_appearanceID)) {
      look->Preload();
    }
    const Ref<TowerDataTemplate> tower = buildings.FindTowerData(building.m_templateID);
    if (tower) tower->GatherPreloadStats(*this);
    int32_t& count = m_towerCounts[building.m_templateID];
    // The maximum, not the sum: 2 towers in the town and 3 spawned ones of the same type give 3.
    count = std::max(count, building.m_count);
    m_modifedFXWork.clear();
    DelayedEffectManager::Find(building.m_spawnFXID, m_modifedFXWork);
    // Copied, because GatherPreloadStats also uses the list.
    const std::vector<Ref<PresentationEffectInfo>> effects = m_modifedFXWork;
    CombatEffectsHelper::GatherPreloadStats(effects, *this, tower.Get(), -1);
  }
  // Units found in this step stay in m_unitCounts and still get a count, but what they would
  // summon is not followed.
  m_pendingTrackedUnits.clear();
}

void CombatPreloader::ComputeUnitCounts() {
  // Pointers into the map stay valid, because map entries do not move and nothing is added during
  // these two passes.
  std::vector<UnitCount*> pending;
  for (auto& [tid, entry] : m_unitCounts) {
    if (FindUnit(tid) && !TryComputeUnitPreloadCount(entry, false)) pending.push_back(&entry);
  }
  // By now the other entries have a count, so an owner that was still at 0 in the first pass may
  // have a number.
  for (UnitCount* entry : pending) TryComputeUnitPreloadCount(*entry, true);
}

bool CombatPreloader::TryComputeUnitPreloadCount(UnitCount& a_entry, bool a_isSecondTime) const {
  if (a_entry.m_owners.empty()) {
    // No owner multiplies the number, so the limit given to TrackUnit is already the total.
    a_entry.m_preloadCount = Cap(a_entry.m_maxSpawnable);
    return true;
  }
  bool isComplete = true;
  int32_t most = 1;
  for (const IPreloadedAssetOwner* owner : a_entry.m_owners) {
    int32_t count = CopiesOf(owner);
    const auto* unit = dynamic_cast<const UnitTemplate*>(owner);
    if (unit && !unit->IsCitizen) {
      // The number over the whole battle replaces the number of copies at one time, since units
      // summoned by earlier copies may still be alive.
      const int32_t lifeTimeSpawns = CountOf(m_unitCounts, unit->UnitTemplateID).m_lifeTimeSpawns;
      if (lifeTimeSpawns >= 1) count = lifeTimeSpawns;
      // The owner may not have been calculated yet, so try a second time. After that, assume that nothing creates it.
      if (count == 0 && !a_isSecondTime) {
        isComplete = false;
        break;
      }
    }
    // Uses the owner with the most copies rather than the sum of all owners.
    most = std::max(most, count);
  }
  // If one owner can create 3 and the largest owner has 4 copies, this gives 3 * (4 + 2) = 18
  // before the limit. An incomplete entry also gets a number here, which the second pass
  // overwrites.
  a_entry.m_preloadCount = Cap(int64_t{a_entry.m_maxSpawnable} * (int64_t{most} + 2));
  return isComplete;
}

void CombatPreloader::ComputeFXCounts() {
  for (auto& [tid, entry] : m_fxCounts) {
    int64_t most = 1;
    for (const IPreloadedAssetOwner* owner : entry.m_owners) {
      const int32_t useCount = CountOf(entry.m_useCount, owner->OwnerTemplateID());
      // An owner with 6 copies and a use count of 2 needs 6 * 3 = 18 effects, one with 10 copies
      // and a use count of 0 needs 10. The larger number, 18, is kept.
      most = std::max(most, int64_t{CopiesOf(owner)} * (int64_t{useCount} + 1));
    }
    // The minimum is applied before the limit, so MAX_PRELOAD_COUNT has the last word. An effect
    // without owners ends up with the minimum too.
    entry.m_preloadCount = Cap(std::max<int64_t>(most, MIN_FX_PRELOAD_COUNT));
  }
}

// Returns how many copies of the owner can exist at the same time.
int32_t CombatPreloader::CopiesOf(const IPreloadedAssetOwner* a_owner) const {
  const int32_t tid = a_owner->OwnerTemplateID();
  switch (a_owner->OwnerType()) {
    case OwnerType::Tower:
      return CountOf(m_towerCounts, tid);
    case OwnerType::Power:
      return CountOf(m_powerActivateCounts, tid);
    default:
      break;
  }
  const auto* unit = dynamic_cast<const UnitTemplate*>(a_owner);
  // Owners that are neither tower, power nor unit count as a single copy.
  if (!unit) return 1;
  return unit->IsCitizen ? CountOf(m_citizenCounts, tid).m_preloadCount
                         : std::abs(CountOf(m_unitCounts, tid).m_preloadCount);
}

// --- ICombatPreloader ---

void CombatPreloader::TrackUnit(int32_t a_unitTemplateID, int32_t a_maxSpawnable, IPreloadedAssetOwner* a_owner,
                                bool a_dependsOnOwner, int32_t a_lifeTimeSpawns) {
  const auto [found, isNew] = m_unitCounts.try_emplace(a_unitTemplateID);
  UnitCount& entry = found->second;
  // Repeated reports are merged by their maximum, so asking the same owner twice does not change
  // the result.
  entry.m_maxSpawnable = std::max(entry.m_maxSpawnable, a_maxSpawnable);
  if (a_lifeTimeSpawns > 0) {
    // Multiplies by the deployments of the owner: 2 spawns from a unit that can be deployed 13
    // times make 26.
    entry.m_lifeTimeSpawns = std::max(entry.m_lifeTimeSpawns, GetTotalLifetimeSpawns(a_owner, a_lifeTimeSpawns));
  }
  // Without a dependency the owner is not kept, and a_maxSpawnable is then not multiplied by its
  // copies.
  if (a_dependsOnOwner && a_owner) AddOwner(entry.m_owners, a_owner);
  // A known id was queued or searched before. Stopping here is what ends the search when units
  // summon each other.
  if (!isNew) return;
  if (Ref<UnitTemplate> unit = FindUnit(a_unitTemplateID)) m_pendingTrackedUnits.push_back(std::move(unit));
}

void CombatPreloader::TrackFX(int32_t a_templateID, IPreloadedAssetOwner* a_owner, int32_t a_useCount) {
  if (a_templateID < 1) return;
  FXCount& entry = m_fxCounts[a_templateID];
  // The entry exists by now, so an effect without an owner is still preloaded.
  if (!a_owner) return;
  AddOwner(entry.m_owners, a_owner);
  int32_t& useCount = entry.m_useCount[a_owner->OwnerTemplateID()];
  useCount = std::max(useCount, a_useCount);
}

void CombatPreloader::TrackSpawnedBuilding(ResSpawnBuilding& a_result, int32_t a_count) {
  // Only noted here and evaluated in CountSpawnedBuildings. Reports of the same building stay
  // separate, and their counts are added up when the pools are filled.
  m_spawnedBuildings.push_back({a_result.BuildingID, a_result.AppearanceID, a_result.SpawnFxId, a_count});
}

// Returns how many copies of the owner can be created by a single other owner, or deployed by the attacker.
int32_t CombatPreloader::MaxSpawnableOf(const IPreloadedAssetOwner* a_owner) const {
  if (!a_owner) return 0;
  // For units the limit is used instead of CopiesOf, because their preload counts are capped and
  // may not be computed yet.
  if (a_owner->OwnerType() != OwnerType::Unit) return CopiesOf(a_owner);
  const int32_t tid = a_owner->OwnerTemplateID();
  const auto* unit = dynamic_cast<const UnitTemplate*>(a_owner);
  return unit && unit->IsCitizen ? CountOf(m_citizenCounts, tid).m_maxSpawnable
                                 : CountOf(m_unitCounts, tid).m_maxSpawnable;
}

static int32_t Times(int32_t a_count, int32_t a_times) {
  // Multiplied in 64 bits and held at INT32_MAX: 100000 times 100000 would not fit into 32 bits.
  return static_cast<int32_t>(std::min<int64_t>(int64_t{a_count} * a_times, INT32_MAX));
}

int32_t CombatPreloader::GetTotalLifetimeSpawns(const IPreloadedAssetOwner* a_owner, int32_t a_count) const {
  return Times(a_count, MaxSpawnableOf(a_owner));
}

int32_t CombatPreloader::GetMaxSpawnCount(const UnitCount& a_entry) const {
  if (a_entry.m_owners.empty()) return a_entry.m_maxSpawnable;
  int32_t most = 0;
  for (const IPreloadedAssetOwner* owner : a_entry.m_owners) {
    // The limit is per owner, so it is multiplied by how often the owner itself can appear. Only
    // one level of owners is followed.
    most = std::max(most, Times(a_entry.m_maxSpawnable, MaxSpawnableOf(owner)));
  }
  return most;
}

int32_t CombatPreloader::GetHighestSpawnCount() const {
  int32_t highest = 0;
  for (const auto& [tid, count] : m_citizenCounts) highest = std::max(highest, count.m_maxSpawnable);
  for (const auto& [tid, entry] : m_unitCounts) highest = std::max(highest, GetMaxSpawnCount(entry));
  return highest;
}

int32_t CombatPreloader::GetHighestSpawnCountFromList(const std::vector<int32_t>& a_unitTemplateIDs) const {
  int32_t highest = 0;
  for (const int32_t tid : a_unitTemplateIDs) {
    const Ref<UnitTemplate> unit = FindUnit(tid);
    if (!unit) continue;
    // Citizens are limited by goo alone, other units by their owners as well. An id that was not
    // tracked is looked up as an empty entry.
    highest = std::max(highest, unit->IsCitizen ? CountOf(m_citizenCounts, tid).m_maxSpawnable
                                                : GetMaxSpawnCount(CountOf(m_unitCounts, tid)));
  }
  return highest;
}

// --- Filling the pools ---

void CombatPreloader::PreloadObjectsIntoPool(const TownInstance& a_town) const {
  const auto prefill = [](int32_t a_tid, int32_t a_count) { PrefillHelper::CacheAndPrefillAsync(a_tid, 0, a_count); };

  if (const TargetIndicatorManager* indicators = TargetIndicatorManager::Instance()) indicators->PreloadTargetBang();
  if (const TownClientManager* town = TownClientManager::Instance()) {
    PrefillHelper::CacheAndPrefill(town->AutoReleaseGroundMarkerPrefabTID(), 1);
  }

  int32_t citizens = 0;
  for (const auto& [tid, count] : m_citizenCounts) {
    prefill(FindUnit(tid)->CombatPrefabID, count.m_preloadCount);
    // The shared base object is sized by the most numerous type, not by the sum: types with 13 and
    // 3 copies lead to 13.
    citizens = std::max(citizens, count.m_preloadCount);
  }
  int32_t units = 0;
  for (const auto& [tid, entry] : m_unitCounts) {
    if (const Ref<UnitTemplate> unit = FindUnit(tid)) prefill(unit->CombatPrefabID, entry.m_preloadCount);
    // The sign is removed, so that a negative count cannot lower the maximum or the sums below.
    units = std::max(units, std::abs(entry.m_preloadCount));
  }
  for (const auto& [tid, entry] : m_fxCounts) prefill(tid, entry.m_preloadCount);
  prefill(CitizenInstance::CITIZEN_BASE_TID, citizens);
  prefill(UnitInstance::UNIT_BASE_TID, units);

  int32_t spawnedBuildings = 0;
  for (const SpawnedBuildingData& building : m_spawnedBuildings) {
    const auto look = BuildingManager::Get().GetAppearanceTemplate(building.m_appearanceID);
    if (look) prefill(look->m_prefabID, building.m_count);
    // Added up, unlike citizens and units, because the icons below are counted for each spawned
    // building.
    spawnedBuildings += building.m_count;
  }

  const int32_t buildings = a_town.GetBuildingTargetCount(true);
  // One container and one indicator for each possible target: 13 citizens, 6 units, 2 spawned and
  // 20 standing buildings make 41 of both.
  prefill(STATUS_ICON_CONTAINER_TID, citizens + units + spawnedBuildings + buildings);
  prefill(STATUS_EFFECT_INDICATOR_TID, citizens + units + spawnedBuildings + buildings);
  const GameDataContainer* gameData = GameDataContainer::Instance();
  // Stun effects are filled only if something reported during the calculation that stunning is
  // possible.
  if (m_stunPossible && gameData) {
    prefill(gameData->m_stunnedCitizenFXTID, citizens + units);
    prefill(gameData->m_stunnedTowerFXTID, buildings);
  }
}

void CombatPreloader::PreloadInputManager(InputManager* a_inputManager) {
  if (a_inputManager) PrefillHelper::CacheAndPrefillAsync(a_inputManager->InvalidTouchTID(), 0, 1);
}

void CombatPreloader::PreloadAttackerHUD() const {
  const QorvUISettings& settings = GameSettings::Screens();
  // One popup of both kinds per star building, so that they suffice even if these buildings fall
  // in quick succession.
  PrefillHelper::CacheAndPrefillAsync(settings.CombatGainedStarUITID(), 0, m_starBuildingCounts);
  PrefillHelper::CacheAndPrefillAsync(settings.CombatGainedTimeUITID(), 0, m_starBuildingCounts);
}

}  // namespace qorv
