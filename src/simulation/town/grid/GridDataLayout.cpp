// The stored form of a town's layout: lists of building records, one bit per tile for walls and two hexadecimal digits
// per tile for roads, row by row. Gates are not stored: RoadBuilder creates them where a road crosses a wall.
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <unordered_set>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "serialization/BitStream.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

QORV_DESCRIBE(GridData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_autoRouteRoads", &Self::m_autoRouteRoads).InJson();
  type.Add("m_roadGridX", &Self::m_roadGridX).InJson();
  type.Add("m_roadGridY", &Self::m_roadGridY).InJson();
  type.Add("Buildings", &Self::Buildings).JsonName("BLD");
  type.Add("DefenseBuildings", &Self::DefenseBuildings).JsonName("DEF");
  type.Add("EncodedRoads", &Self::EncodedRoads).InJson();
  type.Add("BitEncodedWalls", &Self::BitEncodedWalls).InJson();
  type.Method("OnSerializing", &Self::OnSerializing).With(New<JsonBeforeWrite>());
  type.Method("OnDeserialized", &Self::OnDeserialized).With(New<JsonAfterRead>());
}

GridData::GridData(QSJsonReader& a_reader) : GridData() {
  a_reader.ReadRecord(*this);
}

Ref<GridData> GridData::CreatePOIGridData() {
  Ref<GridData> grid = New<GridData>();
  grid->m_dataPackedForSerialization = true;
  return grid;
}

// --- Saving ---

void GridData::OnSerializing() {
  if (!HasCells() || (m_dataPackedForSerialization && !Buildings.empty())) return;
  CopyGridContentsToLists();
}
void GridData::OnDeserialized() {
  std::erase(Buildings, nullptr);
  std::erase(DefenseBuildings, nullptr);
  m_dataPackedForSerialization = true;
}

void GridData::SetupLists(bool a_clear) {
  if (!a_clear) return;
  Buildings.clear();
  DefenseBuildings.clear();
}

void GridData::CopyGridContentsToLists() {
  CopyContentsTo(*this, {});
}

Ref<GridData> GridData::PackWithout(const std::unordered_set<int32_t>& a_buildingIDs) const {
  Ref<GridData> packed = New<GridData>();
  packed->m_autoRouteRoads = m_autoRouteRoads;
  packed->m_dataPackedForSerialization = true;
  CopyContentsTo(*packed, a_buildingIDs);
  return packed;
}

// Leaves out the buildings with the ids in a_without.
void GridData::CopyContentsTo(GridData& a_stored, const std::unordered_set<int32_t>& a_without) const {
  std::unordered_set<const BuildingData*> seen;
  std::vector<Ref<BuildingData>> buildings;
  std::vector<Ref<BuildingDataDefenseTower>> towers;
  BitStream walls;
  std::string roads;
  for (int32_t row = 0; row < m_gridSize.Y; ++row) {
    for (int32_t column = 0; column < m_gridSize.X; ++column) {
      TileOccupant* occupant = Cell(column, row);
      const auto* building = As<BuildingTileOccupant>(occupant);
      if (building && building->BuildingData() && a_without.contains(building->BuildingData()->m_buildingId)) {
        occupant = nullptr;
      }
      int32_t wallValue = TileOccupant::ENCODING_EMPTY;
      int32_t roadValue = TileOccupant::ENCODING_UNASSIGNED;
      if (occupant && !occupant->EncodeTileValues(wallValue, roadValue) && building && building->Serialize() &&
          building->BuildingData() && seen.insert(building->BuildingData()).second) {
        const Ref<BuildingData> record = building->BuildingData();
        record->SetGridPos(building->GridPos);
        if (Ref<BuildingDataDefenseTower> tower = As<BuildingDataDefenseTower>(record)) {
          towers.push_back(std::move(tower));
        } else {
          buildings.push_back(record);
        }
      }
      walls.WriteBit(As<WallTileOccupant>(occupant) != nullptr);
      if (!m_autoRouteRoads) roads += fmt::format("{:02X}", roadValue & TileOccupant::ENCODING_TILEMASK);
    }
  }
  // Without buildings the grid was never filled, so keep the stored lists.
  if (buildings.empty()) return;
  for (const Ref<BuildingData>& record : m_unplaced) {
    if (Ref<BuildingDataDefenseTower> tower = As<BuildingDataDefenseTower>(record)) {
      towers.push_back(std::move(tower));
    } else {
      buildings.push_back(record);
    }
  }
  a_stored.Buildings = std::move(buildings);
  a_stored.DefenseBuildings = std::move(towers);
  a_stored.EncodedRoads = m_autoRouteRoads ? std::nullopt : std::optional(std::move(roads));
  a_stored.BitEncodedWalls = walls.EncodedString();
  a_stored.m_roadGridX = m_gridSize.X;
  a_stored.m_roadGridY = m_gridSize.Y;
}

// --- Loading ---

void GridData::LoadGrid(TownInstance& a_town) {
  // The sizes may come from another player.
  m_roadGridX = std::clamp(m_roadGridX, 0, TownData::c_largestSide);
  m_roadGridY = std::clamp(m_roadGridY, 0, TownData::c_largestSide);
  m_game = a_town.Game;
  if (!HasCells()) CreateGrid(*a_town.Data);
  if (m_dataPackedForSerialization) {
    LoadBuildings(a_town);
    DecodeRoadsAndWalls(a_town);
  }
  RebuildRoadTileList(true);
  FinishNavTree();
  m_dataPackedForSerialization = false;
}

// An update may have enlarged or removed a building. The town is loaded without it, but the record is kept, because a
// later version may be able to place it.
void GridData::StoreUnplaced(Ref<BuildingData> a_record, const std::string& a_why) {
  log::Final(SubSys.Error() + "Building " + a_record->m_buildingId + " is left out: " + a_why);
  if (a_record->m_buildingId > m_nextBuildingId) {
    m_freeBuildingIdsEnd = std::min(m_freeBuildingIdsEnd, a_record->m_buildingId);
  }
  a_record->m_isPlaced = false;
  m_unplaced.push_back(std::move(a_record));
}

void GridData::LoadBuildings(TownInstance& a_town) {
  m_unplaced.clear();
  const std::vector<Ref<BuildingData>> records = AllBuildings();
  std::unordered_set<int32_t> takenIds;
  for (const Ref<BuildingData>& record : records) takenIds.insert(record->m_buildingId);

  std::vector<ILinkedDefenseTowersData*> towersAlone;
  std::vector<ILinkedSupportBuildingData*> supportsAlone;
  const auto link = [](auto& a_waiting, int32_t a_buildingId, auto a_join) {
    const auto found = std::find_if(a_waiting.begin(), a_waiting.end(),
                                    [&](const auto* a_other) { return a_other->LinkedBuildingID() == a_buildingId; });
    if (found == a_waiting.end()) return false;
    a_join(**found);
    a_waiting.erase(found);
    return true;
  };

  for (const Ref<BuildingData>& stored : records) {
    stored->m_buildingRotation = 0;
    const bool hadId = stored->m_buildingId != 0;
    const Ref<BuildingData> record = FixBuildingData(stored, *a_town.Data);
    if (!record) {
      StoreUnplaced(stored, "there is no template " + std::to_string(stored->m_templateId));
      continue;
    }
    Ref<BuildingInstance> building = New<BuildingInstance>(record, a_town.Game);
    record->PostConstructInit(a_town.Game);
    // Skip ids that later records in the list have.
    while (!hadId && (record->m_buildingId == 0 || takenIds.count(record->m_buildingId) != 0)) {
      record->m_buildingId = AllocBuildingId();
    }
    try {
      AddOccupant(New<BuildingTileOccupant>(building, stored->GridPos()), false, true);
    } catch (const std::exception& error) {
      StoreUnplaced(stored, error.what());
      continue;
    }

    if (auto* tower = As<ILinkedDefenseTowersData>(record)) {
      const bool linked = link(supportsAlone, record->m_buildingId, [&](ILinkedSupportBuildingData& a_support) {
        tower->LinkData(dynamic_cast<BuildingDataTowerSupport&>(a_support));
      });
      if (!linked) towersAlone.push_back(tower);
    } else if (auto* support = As<ILinkedSupportBuildingData>(record)) {
      const bool linked = link(towersAlone, record->m_buildingId, [&](ILinkedDefenseTowersData& a_tower) {
        a_tower.LinkData(dynamic_cast<BuildingDataTowerSupport&>(*support));
      });
      if (!linked) supportsAlone.push_back(support);
    }
  }
}

Ref<BuildingData> GridData::FixBuildingData(Ref<BuildingData> a_record, TownData& a_townData) {
  BuildingTemplate* kind = a_record->Template();
  if (!kind) return nullptr;
  if (TownViewPort::Get().Mode() == TownMode::SupplyRun) return a_record;
  // Always creates a record, even if it is not used: this assigns an id, and the ids of the walls depend on it.
  Ref<BuildingData> fresh = kind->CreateData(&a_townData);
  if (&fresh->Type() == &a_record->Type()) return a_record;
  fresh->CopyFrom(*a_record);
  fresh->SetGridPos(a_record->GridPos());
  fresh->SetAppearanceID(a_record->AppearanceID());
  return fresh;
}

void GridData::DecodeRoadsAndWalls(TownInstance& a_town) {
  const auto isDamaged = [](const std::string& a_text) {
    return !std::ranges::all_of(a_text, [](unsigned char a_digit) { return std::isxdigit(a_digit) != 0; });
  };
  if (isDamaged(BitEncodedWalls) || (EncodedRoads && isDamaged(*EncodedRoads))) {
    log::Final(SubSys.Error() + "The stored walls or roads are damaged; skipped the invalid ones");
  }
  DecodeWalls(*a_town.Data, a_town.Game);
  DecodeRoads(a_town);
  AddEmptyTiles();
}

// A smaller layout is centred in the grid.
IntVector2 GridData::StoredToCell(IntVector2 a_stored) const {
  return a_stored + IntVector2((m_gridSize.X - m_roadGridX) / 2, (m_gridSize.Y - m_roadGridY) / 2);
}

// Reads the stored walls in order. Missing or invalid digits mean that there is no wall.
static std::vector<bool> ReadWalls(const std::string& a_text, int32_t a_width, int32_t a_height) {
  std::vector<bool> walls(static_cast<size_t>(std::max(a_width, 0)) * static_cast<size_t>(std::max(a_height, 0)));
  for (size_t i = 0; i < walls.size() && i / 8 * 2 + 2 <= a_text.size(); ++i) {
    uint32_t byte = 0;
    if (!TryParseHex(std::string_view(a_text).substr(i / 8 * 2, 2), byte)) byte = 0;
    walls[i] = (byte >> i % 8 & 1) != 0;
  }
  return walls;
}

int32_t GridData::GetWallCount() const {
  const std::vector<bool> walls = ReadWalls(BitEncodedWalls, std::min(m_roadGridX, TownData::c_largestSide),
                                            std::min(m_roadGridY, TownData::c_largestSide));
  return static_cast<int32_t>(std::count(walls.begin(), walls.end(), true));
}

void GridData::DecodeWalls(TownData& a_townData, GameInstance* a_game) {
  const std::vector<bool> walls = ReadWalls(BitEncodedWalls, m_roadGridX, m_roadGridY);
  const auto isWall = [&](int32_t a_x, int32_t a_y) {
    return a_x >= 0 && a_y >= 0 && a_x < m_roadGridX && a_y < m_roadGridY &&
           walls[static_cast<size_t>(a_y) * static_cast<size_t>(m_roadGridX) + static_cast<size_t>(a_x)];
  };
  for (int32_t y = 0; y < m_roadGridY; ++y) {
    for (int32_t x = 0; x < m_roadGridX; ++x) {
      const IntVector2 cell = StoredToCell({x, y});
      TileOccupant* occupant = Cell(cell.X, cell.Y);
      if (!isWall(x, y) || !IsCell(cell.X, cell.Y) || As<BuildingTileOccupant>(occupant)) continue;
      const size_t neighbors = (isWall(x, y - 1) ? 1 : 0) | (isWall(x + 1, y) ? 2 : 0) | (isWall(x, y + 1) ? 4 : 0) |
                               (isWall(x - 1, y) ? 8 : 0);
      const int32_t rotation = c_wallRot[neighbors];
      const Ref<RoadTileOccupant> road = As<RoadTileOccupant>(occupant);
      const bool isGate = road && !road->IsEmptyPlot();
      const Ref<BuildingTemplate> kind =
          BuildingManager::Get().GetWallTemplate(isGate ? WallType::Gate : c_walls[neighbors]);
      if (!kind) continue;

      Ref<BuildingInstance> wall = a_game ? kind->CreateInstance(a_game) : kind->CreateInstance(&a_townData);
      wall->Data->SetAppearanceTemplate(
          BuildingManager::Get().GetBuildingAppearanceForLevel(kind->TemplateID, a_townData.XP->Level()));
      wall->Data->m_isPlaced = true;
      const IntVector2 tile = cell - m_origin;
      Ref<WallTileOccupant> placed = isGate ? Ref<WallTileOccupant>(New<GateTileOccupant>(wall, tile, rotation, road))
                                            : New<WallTileOccupant>(wall, tile, rotation);
      SetCell(cell.X, cell.Y, placed);
      AddPathNodeOccupant(*placed, false);
    }
  }
}

// Missing or invalid digits mean that there is no road.
static uint32_t ParseRoad(const std::string& a_text, size_t a_tile) {
  uint32_t value = 0;
  const bool isRead =
      a_text.size() >= 2 * a_tile + 2 && TryParseHex(std::string_view(a_text).substr(2 * a_tile, 2), value);
  return isRead ? value : TileOccupant::ENCODING_UNASSIGNED;
}

void GridData::DecodeRoads(TownInstance& a_town) {
  if (m_autoRouteRoads) {
    RoadBuilder(a_town).Build();
    return;
  }
  if (!EncodedRoads || EncodedRoads->empty()) return;
  size_t index = 0;
  for (int32_t y = 0; y < m_roadGridY; ++y) {
    for (int32_t x = 0; x < m_roadGridX; ++x) {
      const auto value = static_cast<int32_t>(ParseRoad(*EncodedRoads, index++));
      const IntVector2 cell = StoredToCell({x, y});
      if (value == TileOccupant::ENCODING_UNASSIGNED || As<BuildingTileOccupant>(Cell(cell.X, cell.Y))) continue;
      SetCell(
          cell.X, cell.Y,
          New<RoadTileOccupant>(
              cell - m_origin, RoadTileOccupant::s_shapeLookup[static_cast<size_t>(value & RoadTileOccupant::c_all)],
              value >> TileOccupant::ENCODING_ROTOFFSET & TileOccupant::ENCODING_ROTMASK,
              value >> TileOccupant::ENCODING_VARIANTOFFSET & TileOccupant::ENCODING_VARIANTMASK, false));
    }
  }
}

GridData::RoadArray GridData::GetRoadArray() const {
  return GetRoadArray(m_roadGridX, m_roadGridY, EncodedRoads.value_or(std::string()));
}
GridData::RoadArray GridData::GetRoadArray(int32_t a_width, int32_t a_height, const std::string& a_text) {
  RoadArray roads(static_cast<size_t>(a_width), std::vector<int32_t>(static_cast<size_t>(a_height)));
  for (size_t y = 0; y < static_cast<size_t>(a_height); ++y) {
    for (size_t x = 0; x < static_cast<size_t>(a_width); ++x) {
      const uint32_t value = ParseRoad(a_text, x + y * static_cast<size_t>(a_width));
      if (value == TileOccupant::ENCODING_UNASSIGNED) continue;
      const auto shape = static_cast<size_t>(RoadTileOccupant::s_shapeLookup[value & RoadTileOccupant::c_all]);
      roads[x][y] = RoadTileOccupant::s_exitCodes[shape][value >> TileOccupant::ENCODING_ROTOFFSET &
                                                         static_cast<uint32_t>(TileOccupant::ENCODING_ROTMASK)];
    }
  }
  return roads;
}

// Creates lines of straight walls in every fourth row.
void GridData::GenerateTestWalls() {
  BitStream walls;
  for (int32_t y = 0; y < m_roadGridY; ++y) {
    for (int32_t x = 0; x < m_roadGridX; ++x) walls.WriteBit(y % 4 == 2 && x > 0 && x < m_roadGridX - 1);
  }
  BitEncodedWalls = walls.EncodedString();
}

bool GridData::ValidateBuildingPositions(TownData& a_townData) {
  const Ref<GridData> scratch = New<GridData>();
  try {
    scratch->CreateGrid(a_townData);
    scratch->BitEncodedWalls = a_townData.Grid->BitEncodedWalls;
    scratch->m_roadGridX = a_townData.Grid->m_roadGridX;
    scratch->m_roadGridY = a_townData.Grid->m_roadGridY;
    scratch->Buildings = a_townData.Grid->Buildings;
    scratch->DefenseBuildings = a_townData.Grid->DefenseBuildings;
    scratch->DecodeWalls(a_townData, nullptr);
    for (const Ref<BuildingData>& stored : scratch->AllBuildings()) {
      stored->m_buildingRotation = 0;
      const Ref<BuildingData> record = FixBuildingData(stored, a_townData);
      if (!record) continue;
      GameInstance* const game = record->Game;
      const Ref<BuildingInstance> building = New<BuildingInstance>(record, nullptr);
      record->Game = game;
      scratch->AddOccupant(New<BuildingTileOccupant>(building, stored->GridPos()), false, true);
    }
  } catch (const std::exception&) {
    return false;
  }
  return true;
}

}  // namespace qorv
