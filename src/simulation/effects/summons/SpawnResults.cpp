/*
 * Carries out three combat results: one places a building or tower on the aimed tile, one turns a
 * unit into creatures, and one puts damaged buildings beside standing star buildings. Both
 * building results look up their templates first and return false if one is missing. They then
 * create the data, the instance and the tile occupant, each from the one before, and add the
 * building to the town and to the combat's temporary buildings. The random choices draw from the
 * random manager of the participant.
 */
#include "simulation/effects/summons/SpawnResults.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

QORV_DESCRIBE(ResSpawnBuilding) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BuildingID, AppearanceID, BuildingLevel, SpawnFxId);
}
QORV_DESCRIBE(ResSpawnCreatureByGoo) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_creatureIDs, m_scaleValue, m_creatureLevel);
}
QORV_DESCRIBE(ResAddBuildings) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BuildingID, AppearanceID, m_numBuildings, m_percentage, m_buildingLevel);
}

// --- ResSpawnBuilding ---

namespace {

// Returns true if the building fits on the grid, and no other building or its rubble is in the way.
bool IsRoomFor(const BuildingInstance& a_building, IntVector2 a_tile, const GridData& a_grid) {
  // Comes first so that the loop below asks only for tiles on the grid.
  if (!a_grid.IsBuildingEntirelyOnGrid(a_building, a_tile)) return false;
  const IntVector2 size = a_building.Template()->Dimension;
  for (int32_t x = 0; x < size.X; ++x) {
    for (int32_t y = 0; y < size.Y; ++y) {
      // Only occupants of the building kind block the place. A building of 3 by 3 at (10, 10)
      // tests the tiles from (10, 10) to (12, 12).
      if (As<BuildingTileOccupant>(a_grid.GetOccupant(a_tile + IntVector2(x, y)))) return false;
    }
  }
  return true;
}

}  // namespace

ResSpawnBuilding::ResSpawnBuilding() = default;
ResSpawnBuilding::ResSpawnBuilding(int32_t a_buildingID, int32_t a_appearanceID, int32_t a_buildingLevel,
                                   int32_t a_spawnFxId)
    : BuildingID(a_buildingID), AppearanceID(a_appearanceID), BuildingLevel(a_buildingLevel), SpawnFxId(a_spawnFxId) {}
ResSpawnBuilding::~ResSpawnBuilding() = default;

bool ResSpawnBuilding::ExecuteResult(TargetableInstance*, TargetableInstance* a_source,
                                     CombatEffectParticipant& a_participant) {
  BuildingManager& buildings = BuildingManager::Get();
  // BuildingID can name a building or a tower. An ID that is not a building is taken for a tower
  // and must then have tower data, or the result fails.
  const bool isTower = !buildings.FindBuilding(BuildingID);
  const auto* aim = a_participant.GetDataByType<TargetPositionData>();
  if ((isTower && !buildings.FindTowerData(BuildingID)) || !buildings.GetAppearanceTemplate(AppearanceID) || !aim) {
    return false;
  }
  TownInstance& town = TownOf(a_participant);
  TownData& townData = TownDataOf(a_participant);
  // The grid lies in the x-z plane, so the height of the aimed position plays no part.
  const IntVector2 tile =
      GridOf(a_participant).GenerateWorldToGridCoordinates(aim->Position().x, aim->Position().z, nullptr);

  const Ref<BuildingData> data =
      isTower ? BuildingData::CreateTower(BuildingID, &townData) : BuildingData::CreateBuilding(BuildingID, &townData);
  if (const auto tower = As<BuildingDataDefenseTower>(data)) {
    // Takes the address of the stored object, so the tower refers to the town's data and not to a
    // copy.
    tower->TowerData = Ref<DefenseTowerUnitData>(&townData.GetSpawnedTowerDataForResult(*this));
  }
  data->SetAppearanceID(AppearanceID);

  const auto building = New<BuildingInstance>(data, a_participant.Game);
  // The test needs the instance, because it reads the size from its template. On failure, neither
  // the town nor the combat has been given the building.
  if (!IsRoomFor(*building, tile, *townData.Grid)) return false;
  const auto occupant = New<BuildingTileOccupant>(building, tile, true);
  town.AddBuilding(occupant, true);
  occupant->CreateMesh();
  if (SpawnFxId > 0) CombatEffectsHelper::PlayPresentationEffects(building.Get(), building.Get(), SpawnFXs());
  CombatOf(a_participant).AddTempBuilding(building);
  // The source is optional. Without one, the building still joins the battle but is not recorded
  // with a spawner.
  if (a_source) a_source->AddSpawnedInstance(building);
  building->EnterCombatMode();
  return true;
}

// Can be called early to have the effects ready before the first spawn. The flag marks the search
// as done even if it found nothing.
void ResSpawnBuilding::LoadSpawnFXs() {
  if (m_spawnFXsCached) return;
  DelayedEffectManager::Find(SpawnFxId, m_spawnFXs);
  CombatEffectsHelper::PreloadEffect(m_spawnFXs);
  m_spawnFXsCached = true;
}

const std::vector<Ref<PresentationEffectInfo>>& ResSpawnBuilding::SpawnFXs() {
  LoadSpawnFXs();
  return m_spawnFXs;
}

void ResSpawnBuilding::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  a_container.Add<SummonBuildingDisplayData>(BuildingID, BuildingLevel);
}

// --- ResSpawnCreatureByGoo ---

bool ResSpawnCreatureByGoo::ValidateTargetData(const CombatResultTargetData* a_targetData) const {
  // Asks only for a target. ExecuteResult decides whether it is a unit, and reports success
  // without any change if it is not.
  return a_targetData && a_targetData->m_target;
}

int32_t ResSpawnCreatureByGoo::EvaluateValue(const CombatEffectParticipant& a_participant) const {
  return SelectByPowerSources(m_creatureIDs, m_scaleValue, a_participant);
}

bool ResSpawnCreatureByGoo::ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                                          CombatEffectParticipant& a_participant) {
  const Ref<UnitInstance> turned(As<UnitInstance>(a_target));
  if (!turned) return true;
  const int32_t templateID = EvaluateValue(a_participant);
  // Position, level and cost are read before the unit is destroyed, as the creatures are built
  // from them. The reference in turned keeps the object available for RegisterEffectTarget at the
  // end.
  const FixedVector3 centre = turned->Position();
  const int32_t level = turned->Level();
  const int32_t cost = turned->Template()->DeploymentCost;
  turned->Destroy(false, a_source);

  TownInstance& town = TownOf(a_participant);
  RandomManager& random = RandomOf(a_participant);
  // A cost of 5 gives five creatures. An unknown template, such as the -1 of EvaluateValue, gives
  // none: the unit is still destroyed and the result still succeeds.
  const int32_t count = UnitManager::Get().FindUnit(templateID) ? cost : 0;
  for (int32_t i = 0; i < count; ++i) {
    // The creatures fight for the attackers, whatever side the unit was on, and take over its
    // level instead of m_creatureLevel.
    const Ref<UnitInstance> creature = town.CreateCombatant(
        *a_participant.Game, templateID, TargetableInstance::BattleSide::Attacker, level, false, true, false);
    // Scatters each creature by up to one tile size along both axes. Two separate statements fix
    // the order of the draws, which would be unspecified between the arguments of one call.
    const FixedValue x = centre.x + random.NextFixed(-TILE_SIZE, TILE_SIZE);
    const FixedValue z = centre.z + random.NextFixed(-TILE_SIZE, TILE_SIZE);
    creature->AddToWorld(FixedVector3(x, FixedValue::ZERO, z), false);
    town.AddCombatant(creature, false, a_source);
  }
  RegisterEffectTarget(turned.Get(), a_participant);
  return true;
}

void ResSpawnCreatureByGoo::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  // A single creature is shown as a plain summon, several as a scalable one. An empty list adds
  // nothing to the display.
  if (m_creatureIDs.size() == 1) {
    a_container.Add<SummonDisplayData>(m_creatureIDs[0], m_creatureLevel, 0.0f, -1);
  } else if (!m_creatureIDs.empty()) {
    a_container.Add<SummonScalableDisplayData>(m_creatureIDs, m_scaleValue, m_creatureLevel, 1);
  }
}

// --- ResAddBuildings ---

bool ResAddBuildings::ExecuteResult(TargetableInstance*, TargetableInstance*, CombatEffectParticipant& a_participant) {
  BuildingManager& buildings = BuildingManager::Get();
  const Ref<BuildingTemplate> placed = buildings.FindBuilding(BuildingID);
  if (!placed || !buildings.GetAppearanceTemplate(AppearanceID)) return false;
  TownData& townData = TownDataOf(a_participant);

  // The buffer is a member and still holds the tiles left over from the previous run.
  m_validTiles.clear();
  int32_t stars = 0;
  for (const Ref<BuildingTileOccupant>& occupant : townData.Grid->GetBuildings(false)) {
    const BuildingInstance& star = *occupant->BuildingInstance();
    if (star.Data->StarBuilding() && star.HP > 0) {
      // The tiles of all stars collect in one list, so the required number grows with each star.
      // For 2 buildings, the search at the first star ends once the list has 2 tiles, at the
      // second once it has 4. This gives later stars a share of the choice.
      GetTilesNearBuilding(townData, *occupant, *placed, m_numBuildings * ++stars);
    }
  }
  // Each drawn tile is removed and cannot be drawn again. If there are fewer tiles than buildings,
  // fewer are placed, and the result still succeeds.
  for (int32_t i = 0; i < m_numBuildings && !m_validTiles.empty(); ++i) {
    const int32_t index = RandomOf(a_participant).NextInt(0, static_cast<int32_t>(m_validTiles.size()));
    const IntVector2 tile = m_validTiles[static_cast<size_t>(index)];
    m_validTiles.erase(m_validTiles.begin() + index);

    const Ref<BuildingData> data = BuildingData::CreateBuilding(BuildingID, &townData);
    data->SetAppearanceID(AppearanceID);
    const auto building = New<BuildingInstance>(data, a_participant.Game);
    // Multiplies in 64 bits, as maximum HP times percentage can exceed 32 bits, and divides last
    // to keep precision.
    building->HP = FixedValue::Wrap(int64_t{building->MaxHP()} * m_percentage) / 100;
    const auto occupant = New<BuildingTileOccupant>(building, tile, false);
    TownOf(a_participant).AddBuilding(occupant, true);
    occupant->CreateMesh();
    CombatOf(a_participant).AddTempBuilding(building);
  }
  return true;
}

// Tests the lines directly beside the building. Each pass makes them one tile longer at both ends, but does not move
// them outwards.
void ResAddBuildings::GetTilesNearBuilding(TownData& a_town, const BuildingTileOccupant& a_occupant,
                                           BuildingTemplate& a_template, int32_t a_required) {
  // Both corners lie just outside the building. At (10, 10) with a size of 3 by 3, start is (9, 9)
  // and end is (13, 13), so the lines are x = 9, x = 13, y = 9 and y = 13.
  const IntVector2 start = a_occupant.GridPos - IntVector2(1, 1);
  const IntVector2 end = a_occupant.GridPos + IntVector2(a_occupant.Width(), a_occupant.Height());
  const auto test = [&](int32_t a_x, int32_t a_y) {
    const IntVector2 tile(a_x, a_y);
    // The lines of later passes and of neighbouring stars cover the same tiles again. A tile
    // listed twice would be drawn more often and would count twice towards a_required.
    const bool isKnown = std::find(m_validTiles.begin(), m_validTiles.end(), tile) != m_validTiles.end();
    if (!isKnown && a_town.Grid->IsAreaEmpty(a_template, tile)) m_validTiles.push_back(tile);
  };
  constexpr int32_t c_passes = 15;
  for (int32_t i = 0; i < c_passes; ++i) {
    // In the example, pass 0 tests y from 9 to 12 and pass 1 from 8 to 13. The corner (13, 13) is
    // therefore first reached in pass 1.
    for (int32_t y = start.Y - i; y <= end.Y + i - 1; ++y) {
      test(start.X, y);
      test(end.X, y);
    }
    for (int32_t x = start.X - i; x <= end.X + i - 1; ++x) {
      test(x, start.Y);
      test(x, end.Y);
    }
    // Checked after a whole pass, so each star gets at least one. If the number is not reached
    // after the last pass, the caller works with what was found, possibly nothing.
    if (static_cast<int32_t>(m_validTiles.size()) >= a_required) return;
  }
}

void ResAddBuildings::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  a_container.Add<SpawnBuildingDisplayData>(m_percentage, m_numBuildings, m_buildingLevel);
}

}  // namespace qorv
