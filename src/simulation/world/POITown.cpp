// Creates the town that is attacked from the layout of a point of interest. The game server creates the same town, so
// the numbers from RandomManager must always be drawn in the same order.
#include <algorithm>
#include <map>

#include "foundation/collections/StableSort.h"
#include "foundation/math/Chance.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/world/POIData.h"

namespace qorv {

namespace {

using RoadShape = RoadTileOccupant::Shape;

// Builds one town, in one call of Build. Describe comes first because the walls and buildings need
// the level in XP, and MakeGrid follows because the objects go into its grid. LinkTowers waits
// until the buildings exist, since a tower can name a support building from a later cell. Walls
// and roads take their shape from their neighbours, so they are reshaped after everything is
// placed. The builder keeps references to the layout, which must outlive it.
class TownBuilder {
 public:
  // LayoutData and its Grid must not be null; MakeTownData checks this. Members are initialised in
  // the order of their declaration, so m_layout has to stay above m_town, which reads its
  // Dimensions. TownData takes the height before the width, so Y comes first.
  TownBuilder(const POIData& a_poi, GameInstance* a_game, bool a_addToGraph)
      : m_poi(a_poi),
        m_layout(*a_poi.LayoutData->Grid),
        m_game(a_game),
        m_addToGraph(a_addToGraph),
        m_town(New<TownData>(m_layout.Dimensions.Y, m_layout.Dimensions.X, true)) {}

  Ref<TownData> Build() {
    Describe();
    MakeGrid();
    // The order of the cells decides which slot a tower gets and in which order the walls are
    // reshaped, and so which random numbers each wall draws. It must not change.
    for (int32_t x = 0; x < m_layout.SizeX(); ++x) {
      for (int32_t y = 0; y < m_layout.SizeY(); ++y) {
        // Placeholders are skipped so that a large building is placed once, from its lowest cell.
        // GameLocation mirrors the position: an object of 2 by 2 cells at (3, -4) goes to (3, 2),
        // because 4 - 2 = 2.
        POIObject* object = m_layout.Cell(x, y);
        // If the height of the layout is odd, its last row does not fit into the town.
        if (object && !object->IsPlaceHolder() && Grid().WithinGridBounds(object->GameLocation())) Place(*object);
      }
    }
    LinkTowers();
    // Without a game the walls keep rotation 0 and the roads their provisional DeadEnd shape.
    // Walls come first because ReshapeWalls appends the roads under gates to m_roads, and
    // ReshapeRoads then sets their exits too.
    if (m_game) {
      POIData::ReshapeWalls(m_walls, *m_town, m_roads, 0, m_game, m_addToGraph);
      POIData::ReshapeRoads(m_roads, Grid());
    }
    Grid().CopyGridContentsToLists();
    Grid().ClearDataPackFlag();
    if (m_poi.m_initialCameraDistance > 0) {
      m_town->CamStartingDist = m_poi.m_initialCameraDistance;
      m_town->CamStartingFocalPoint = m_poi.m_cameraInitialFocalPoint;
    }
    return m_town;
  }

 private:
  GridData& Grid() const { return *m_town->Grid; }

  void Describe() {
    constexpr size_t c_towerSlots = 8;
    m_town->TownName = m_poi.Name ? m_poi.Name->Text() : "";
    m_town->DamageLeaderboard = POIData::POIDamageLeaderboardName(m_poi.DebugName);
    m_town->TimeLeaderboard = POIData::POITimeLeaderboardName(m_poi.DebugName);
    // A level below 1 counts as 1.
    m_town->XP = New<Experience>(std::max(1, m_poi.Level));
    m_town->Environment = m_poi.EnvironmentType;
    m_town->DeploymentZones = m_poi.LayoutData->Deployment;
    m_town->m_towerSlots.emplace(c_towerSlots);
    m_town->BackgroundMusic = m_poi.MusicPlayList;
    std::vector<std::string> music = m_poi.AltMusicPlayLists;
    // The main playlist joins the alternatives with the same chance, and a name that is listed
    // twice counts twice. The index relies on Chance::Integer leaving out its upper bound: 3 names
    // have the indices 0 to 2.
    music.insert(music.begin(), m_poi.MusicPlayList);
    std::erase(music, "");
    if (!music.empty()) {
      m_town->BackgroundMusic = music[static_cast<size_t>(Chance::Integer(0, static_cast<int>(music.size())))];
    }
  }

  void MakeGrid() {
    // Grid() dereferences this pointer, so it must be set before the calls below.
    m_town->Grid = GridData::CreatePOIGridData();
    Grid().CreateGrid(*m_town);
    if (m_game) m_game->UnitGrid->InitUnitGrid(*m_town);
    Grid().SetupLists(true);
    Grid().AddEmptyTiles();
  }

  void Place(POIObject& a_object) {
    if (auto* building = As<POIBuilding>(&a_object)) {
      PlaceBuilding(*building);
    } else if (As<POIRoad>(&a_object)) {
      // A gate is also a POIWall, so this branch takes both and passes on which of them it is.
      PlaceRoad(a_object.GameLocation());
    } else if (As<POIWall>(&a_object)) {
      PlaceWall(a_object.GameLocation(), As<POIGate>(&a_object) != nullptr);
    } else if (auto* group = As<POIMonsterGroup>(&a_object)) {
      // Groups go into a list and not into the grid, which leaves their tile free for a road.
      m_town->Monsters.emplace_back(group);
      if (group->OnRoad) PlaceRoad(group->GameLocation());
    }
  }

  void PlaceRoad(IntVector2 a_tile) {
    m_roads.push_back(New<RoadTileOccupant>(a_tile, RoadShape::DeadEnd, 0, -1, false, m_game));
    Grid().AddOccupant(m_roads.back(), false, true);
  }

  void PlaceWall(IntVector2 a_tile, bool a_isGate) {
    const Ref<BuildingTemplate> kind =
        BuildingManager::Get().GetWallTemplate(a_isGate ? WallType::Gate : WallType::Straight);
    // The tier of the wall in the layout is not used; the level of the town is passed instead.
    const Ref<BuildingInstance> wall = kind ? kind->CreateInstance(m_game, m_town->XP->Level()) : nullptr;
    if (!wall) return;
    if (kind->BuildingClass() == BuildingClass::Gate) {
      m_walls.push_back(New<GateTileOccupant>(wall, a_tile, 0, nullptr));
    } else {
      m_walls.push_back(New<WallTileOccupant>(wall, a_tile, 0));
    }
    Grid().AddOccupant(m_walls.back(), false, true);
  }

  void PlaceBuilding(POIBuilding& a_building) {
    BuildingTemplate* kind = a_building.Template();
    // Counts buildings, whereas TowerRecord counts kinds: three towers of one kind add 3 here but
    // take one slot.
    if (As<TowerDataTemplate>(kind)) ++m_town->DefenseSlotCount;
    // Stored before the check for a template, so an entry here does not mean that there is an
    // instance. Ids must be unique in the layout: a second building with the same id would replace
    // the first.
    m_buildings[a_building.m_id] = &a_building;
    if (!kind) return;
    const Ref<BuildingData> data = kind->CreateData(nullptr);
    data->SetStarBuilding(a_building.MainPOIBuilding);
    data->m_buildingId = a_building.m_id;
    if (a_building.MainPOIBuilding) data->SetStarValue(a_building.StarValue());
    if (const auto tower = As<BuildingDataDefenseTower>(data)) tower->TowerData = TowerRecord(a_building, *kind);

    const auto instance = New<BuildingInstance>(data, m_game, m_town->XP->Level());
    const auto occupant = New<BuildingTileOccupant>(instance, a_building.GameLocation(), false);
    // Calls only the base class. The version for towers would look for linked buildings in the town that is still
    // displayed. LinkTowers sets these links instead.
    data->BuildingData::PostConstructInit(m_game);
    if (m_addToGraph) Grid().AddPathNodeOccupant(*occupant, false);
    m_instances.emplace_back(a_building.m_id, instance);
    Grid().AddOccupant(occupant, false, true);
  }

  // Towers of the same kind share a record and a slot.
  Ref<DefenseTowerUnitData> TowerRecord(const POIBuilding& a_building, const BuildingTemplate& a_kind) {
    // The first tower of a kind sets the level of the shared record. If towers of Tier 3 and 5
    // follow each other, both use level 3.
    if (DefenseTowerUnitData* known = m_town->GetTowerDataByID(a_kind.TemplateID)) return known;
    auto record = New<DefenseTowerUnitData>(a_kind.TemplateID);
    record->Level = a_building.Tier;
    m_town->AllDefenseTowers.push_back(record);
    // The first 8 kinds fill the slots made in Describe. For the ninth, m_slot and the size are
    // both 8, so a slot is appended before it is written.
    if (m_slot == m_town->m_towerSlots->size()) m_town->m_towerSlots->push_back(0);
    (*m_town->m_towerSlots)[m_slot++] = a_kind.TemplateID;
    return record;
  }

  void LinkTowers() {
    for (const auto& [id, instance] : m_instances) {
      const auto tower = As<BuildingDataDefenseTower>(instance->Data);
      const auto paired = As<BuildingDataPairedDefenseTower>(tower);
      const bool hasList = As<BuildingDataArtilleryDefenseTower>(tower) || As<BuildingDataSatelliteTower>(tower);
      // Towers without links to other buildings are left as they are.
      if (!paired && !hasList) continue;
      const TowerDataTemplate* kind = tower->DataTemplate();
      const Ref<BuildingTemplate> supportKind =
          kind ? BuildingManager::Get().FindBuilding(kind->SupportBuildingTemplateID) : nullptr;
      std::vector<int32_t> links;
      for (const int32_t supportID : m_buildings[id]->SupportBuildingIDs) {
        BuildingInstance* support = supportKind ? FindSupport(supportID, *supportKind) : nullptr;
        if (!support) continue;
        // SupportBuildingIDs holds ids of the layout, but the links in the town use the
        // InstanceID, so each id is translated through its instance. The support building gets the
        // link back to the tower below.
        links.push_back(support->InstanceID());
        if (const auto data = As<BuildingDataTowerSupport>(support->Data)) {
          data->SupportedTowerID = instance->InstanceID();
          data->LinkData(*tower);
        }
      }
      // A tower with a list receives it even if it is empty. A paired tower has room for one link
      // and takes the last one found: with the supports 4 and 7 it is linked to 7. If none was
      // found, its SupportBuildingID is not touched.
      if (hasList) {
        As<BuildingDataLinkedDefenseTower>(tower)->SetLinks(links);
      } else if (!links.empty()) {
        paired->SupportBuildingID = links.back();
      }
    }
  }
  BuildingInstance* FindSupport(int32_t a_id, const BuildingTemplate& a_kind) const {
    const auto building = m_buildings.find(a_id);
    // Compares pointers to templates, so a building of another kind than the tower's template
    // names is refused. Null is also returned for an unknown id or a building that got no
    // instance.
    if (building == m_buildings.end() || building->second->Template() != &a_kind) return nullptr;
    const auto instance = std::ranges::find(m_instances, a_id, [](const auto& a_entry) { return a_entry.first; });
    return instance == m_instances.end() ? nullptr : instance->second.Get();
  }

  const POIData& m_poi;
  const POIGrid& m_layout;
  GameInstance* m_game;
  bool m_addToGraph;
  Ref<TownData> m_town;
  std::vector<Ref<RoadTileOccupant>> m_roads;
  std::vector<Ref<TileOccupant>> m_walls;
  std::vector<std::pair<int32_t, Ref<BuildingInstance>>> m_instances;  // by building id, in the order of creation
  std::map<int32_t, POIBuilding*> m_buildings;
  size_t m_slot = 0;
};

}  // namespace

Ref<TownData> POIData::MakeTownData(POIData* a_poiData, GameInstance* a_game, bool a_bAddToNodeGraph) {
  // Without a layout the result is a plain town of the maximum size and not null. The check also
  // protects the constructor of TownBuilder, which dereferences these pointers.
  if (!a_poiData || !a_poiData->LayoutData || !a_poiData->LayoutData->Grid) {
    return New<TownData>(TownData::c_maxTownTileHeight, TownData::c_maxTownTileWidth, true);
  }
  return TownBuilder(*a_poiData, a_game, a_bAddToNodeGraph).Build();
}

// --- Walls ---

bool POIData::IsNonEmptyRoad(const TileOccupant* a_occupant) {
  const auto* road = dynamic_cast<const RoadTileOccupant*>(a_occupant);
  // A gate is not a road itself but can carry one, which is then tested in its place. A null
  // occupant fails both casts and gives false.
  if (const auto* gate = dynamic_cast<const GateTileOccupant*>(a_occupant)) road = gate->RoadTile();
  return road && road->ExitCodes() != RoadTileOccupant::c_none;
}

int POIData::SortWalls(const TileOccupant& a_lhs, const TileOccupant& a_rhs) {
  // Returns -1, 0 or 1 without a subtraction that could overflow. Rows come before columns, so (5,
  // 1) is sorted before (0, 2).
  const auto compare = [](int32_t a_left, int32_t a_right) { return (a_left > a_right) - (a_left < a_right); };
  const int byRow = compare(a_lhs.GridPos.Y, a_rhs.GridPos.Y);
  return byRow != 0 ? byRow : compare(a_lhs.GridPos.X, a_rhs.GridPos.X);
}

// Replaces the wall by one whose shape fits its neighbours.
static void ReshapeWall(const WallTileOccupant& a_wall, TownData& a_town, GameInstance* a_game) {
  const IntVector2 tile = a_wall.GridPos;
  int32_t rotation = 0;
  const Ref<BuildingTemplate> kind = a_town.Grid->FindWallTemplateAndRotation(tile, rotation, false);
  // If no shape fits, the wall that is already in the grid stays.
  if (!kind) return;
  const Ref<BuildingInstance> instance = kind->CreateInstance(a_game, a_town.XP->Level());
  // The look of the wall is drawn from the game's RandomManager, which ties the result to the
  // order of the walls. Without a game a new manager takes its place.
  const Ref<RandomManager> random = a_game && a_game->Random ? a_game->Random : New<RandomManager>();
  if (const auto look = BuildingManager::Get().GetRandomAppearanceTemplate(instance->TemplateID(), *random)) {
    instance->Data->SetBuildingTemplate(look->m_templateID, kind);
  }
  Ref<WallTileOccupant> wall;
  if (kind->BuildingClass() == BuildingClass::Gate) {
    wall = New<GateTileOccupant>(instance, tile, rotation,
                                 New<RoadTileOccupant>(tile, RoadShape::Empty, 0, -1, false, a_game));
  } else {
    wall = New<WallTileOccupant>(instance, tile, rotation);
  }
  a_town.Grid->AddOccupant(wall, false, true);
}

static void ReshapeGate(GateTileOccupant& a_gate, GridData& a_grid, std::vector<Ref<RoadTileOccupant>>& a_roads,
                        GameInstance* a_game, bool a_addToGraph) {
  const IntVector2 tile = a_gate.GridPos;
  int32_t rotation = 0;
  a_grid.GetGateRotation(tile, rotation);
  // With -1 GetGateRotation has no answer, so the rotation is taken from the search for wall
  // shapes. The template that this search returns is ignored, because the gate stays a gate.
  if (rotation == -1) a_grid.FindWallTemplateAndRotation(tile, rotation, false);
  if (a_gate.RotationIndex() != rotation) a_gate.SetRotationIndex(rotation);
  if (a_addToGraph) a_grid.AddPathNodeOccupant(a_gate, false);
  if (const BuildingTemplate* kind = a_gate.Template())
    a_gate.BuildingData()->SetAppearanceID(kind->DefaultAppearanceID);
  const auto isRoad = [&](int32_t a_x, int32_t a_y) {
    return POIData::IsNonEmptyRoad(a_grid.GetOccupant(tile.X + a_x, tile.Y + a_y));
  };
  // A road passes through the gate if two opposite neighbours are roads. Roads at (-1, 0) and (0,
  // 1) are not opposite, so they leave the gate without one.
  if (!(isRoad(-1, 0) && isRoad(1, 0)) && !(isRoad(0, 1) && isRoad(0, -1))) return;
  const auto road = New<RoadTileOccupant>(tile, RoadShape::Straight, 0, -1, false, a_game);
  a_gate.SetRoadTile(road);
  // Added to the list so that ReshapeRoads sets its exits; the shape and rotation above are
  // provisional.
  a_roads.push_back(road);
}

void POIData::ReshapeWalls(const std::vector<Ref<TileOccupant>>& a_walls, TownData& a_townData,
                           std::vector<Ref<RoadTileOccupant>>& a_roadOccupants, int32_t /*a_level*/,
                           GameInstance* a_game, bool a_bAddToNodeGraph) {
  GridData& grid = *a_townData.Grid;
  for (const Ref<TileOccupant>& occupant : a_walls) {
    // Gates must be tested first: a GateTileOccupant is also a WallTileOccupant, so the other
    // branch would replace it.
    if (const auto gate = As<GateTileOccupant>(occupant)) {
      ReshapeGate(*gate, grid, a_roadOccupants, a_game, a_bAddToNodeGraph);
    } else if (const auto wall = As<WallTileOccupant>(occupant)) {
      ReshapeWall(*wall, a_townData, a_game);
    }
  }
  // ReshapeWall puts new occupants into the grid, while a_walls still holds the old ones. The
  // walls are therefore read from the grid again. Sorting them by position makes the ids
  // independent of the order in which GetWalls returns them.
  std::vector<Ref<WallTileOccupant>> walls = grid.GetWalls();
  StableSort(walls, [](const auto& a_left, const auto& a_right) { return SortWalls(*a_left, *a_right); });
  for (const Ref<WallTileOccupant>& wall : walls) wall->BuildingData()->m_buildingId = grid.AllocBuildingId();
}

// --- Roads ---

// Changes one tile after another: each tile sees the new exits of the tiles before it.
void POIData::ReshapeRoads(const std::vector<Ref<RoadTileOccupant>>& a_occupants, const GridData& a_gridData) {
  for (const Ref<RoadTileOccupant>& road : a_occupants) {
    int32_t exits = 0;
    for (size_t i = 0; i < RoadTileOccupant::s_dirOffset.size(); ++i) {
      const IntVector2 neighbor = road->GridPos + RoadTileOccupant::s_dirOffset[i];
      // Bit i stands for the direction at index i of s_dirOffset: roads at the indices 0 and 2
      // give 1 + 4 = 5.
      if (IsNonEmptyRoad(a_gridData.GetOccupant(neighbor))) exits |= 1 << i;
    }
    road->SetExitCodesNonInstance(exits);
  }
}

}  // namespace qorv
