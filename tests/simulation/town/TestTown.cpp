#include "tests/simulation/town/TestTown.h"

namespace qorv {

TestTown::TestTown(int32_t a_columns, int32_t a_rows, bool a_autoRoads)
    : manager(New<BuildingManager>()), game(BattleHud::NewGame()), data(New<TownData>(a_rows, a_columns, false)) {
  manager->Manifest = New<BuildingManifest>();
  manager->m_towerdataManifest = New<TowerDataManifest>();
  manager->m_appearanceManifest = New<BuildingAppearanceManifest>();
  manager->Manifest->NodeBlocks = {New<NodeBlock>()};
  AddKind(House1, 1, "House");
  AddKind(House2, 2, "House");
  AddKind(House3, 3, "House");
  AddKind(Skirted3, 3, "House").m_hasSkirt = true;
  AddKind(TownHall, 3, "TownHall");
  for (const WallType shape : {WallType::Straight, WallType::Corner, WallType::Cross, WallType::Tee, WallType::Gate}) {
    AddKind(FirstWall + static_cast<int32_t>(shape), 1, "Wall").m_WallType = shape;
  }

  data->Grid = New<GridData>();
  data->Grid->m_autoRouteRoads = a_autoRoads;
  data->Grid->m_roadGridX = a_columns;
  data->Grid->m_roadGridY = a_rows;
  town = New<TownInstance>(data, game.Get());
  game->CurrentTown = game->PlayerTown = town;
  data->Grid->CreateGrid(*data);
}

BuildingTemplate& TestTown::AddKind(int32_t a_id, int32_t a_size, const std::string& a_identifier) {
  const auto kind = New<BuildingTemplate>();
  kind->TemplateID = a_id;
  kind->DefaultAppearanceID = a_id;
  kind->m_buildingIdentifier = a_identifier;
  kind->Function = "Fodder";
  kind->Dimension = {a_size, a_size};
  kind->HealthProgression = {100, 200};
  kind->DebugName = a_identifier;
  manager->Manifest->BuildingTemplates.push_back(kind);
  const auto look = New<BuildingAppearanceTemplate>();
  look->m_templateID = look->m_buildingTemplateID = a_id;
  manager->m_appearanceManifest->AppearanceTemplates.push_back(look);
  return *kind;
}

Ref<BuildingData> TestTown::Record(int32_t a_kind, IntVector2 a_tile) {
  const auto record = New<BuildingData>();
  record->m_templateId = a_kind;
  record->SetGridPos(a_tile);
  Grid().Buildings.push_back(record);
  return record;
}

void TestTown::Walls(const std::vector<IntVector2>& a_tiles) {
  for (const IntVector2 tile : a_tiles) m_walls.insert({tile.Y + data->Rows() / 2, tile.X + data->Columns() / 2});
  BitStream bits;
  for (int32_t row = 0; row < data->Rows(); ++row) {
    for (int32_t column = 0; column < data->Columns(); ++column) bits.WriteBit(m_walls.count({row, column}) != 0);
  }
  Grid().BitEncodedWalls = bits.EncodedString();
}

void TestTown::WallRing(IntVector2 a_from, IntVector2 a_to) {
  std::vector<IntVector2> tiles;
  for (int32_t x = a_from.X; x <= a_to.X; ++x) {
    for (int32_t y = a_from.Y; y <= a_to.Y; ++y) {
      if (x == a_from.X || x == a_to.X || y == a_from.Y || y == a_to.Y) tiles.push_back({x, y});
    }
  }
  Walls(tiles);
}

void TestTown::Load() {
  Grid().LoadGrid(*town);
}

Ref<BuildingInstance> TestTown::Place(int32_t a_kind, IntVector2 a_tile) {
  const Ref<BuildingInstance> building = manager->FindBuilding(a_kind)->CreateInstance(game.Get());
  const auto occupant = building->IsWall() ? Ref<BuildingTileOccupant>(New<WallTileOccupant>(building, a_tile, 0))
                                           : New<BuildingTileOccupant>(building, a_tile);
  Grid().AddOccupant(occupant, true, true);
  return building;
}

}  // namespace qorv
