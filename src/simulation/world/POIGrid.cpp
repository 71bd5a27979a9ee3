/*
 * Keeps the objects of a layout in a grid of cells and converts them to and from fields that can
 * be saved. Callers give positions relative to Origin, while Cell and Index take positions counted
 * from 0. An object larger than one cell sits in its base cell, and placeholders in its other
 * cells point back to it. A monster group can share its cell with a road, which is then kept only
 * as the group's OnRoad flag. PreSave encodes the cells, and PostLoad restores the size, then
 * roads and walls, then buildings, then monsters.
 */
#include "simulation/world/POIGrid.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(POIGrid::RotateDirection) {
  using enum POIGrid::RotateDirection;
  type.In<POIGrid>();
  type.Members("None, Right, Left", {None, Right, Left});
}
QORV_DESCRIBE(POIGrid) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Dimensions, EncodedMap, EncodedWalls, Buildings, Monsters, m_nextBuildingID);
}

POIGrid::POIGrid(int32_t a_sizeX, int32_t a_sizeY) {
  SetSize(a_sizeX, a_sizeY);
}

// Drops all objects, since every cell is reset. Negative sizes become 0. Origin rounds down: width
// 5 gives the columns -2 to 2, width 4 gives -2 to 1.
void POIGrid::SetSize(int32_t a_sizeX, int32_t a_sizeY) {
  m_sizeX = std::max(a_sizeX, 0);
  m_sizeY = std::max(a_sizeY, 0);
  Origin = {m_sizeX >> 1, m_sizeY >> 1};
  Grid.assign(static_cast<size_t>(m_sizeX) * m_sizeY, nullptr);
}

// --- Objects ---

bool POIGrid::WithinGridBounds(int32_t a_x, int32_t a_y) const {
  const int32_t x = a_x + Origin.X, y = a_y + Origin.Y;
  return 0 <= x && x < m_sizeX && 0 <= y && y < m_sizeY;
}

// The bounds check covers the base cell, the sums cover the far edges. On a grid 4 wide, an object
// 2 wide fits at x = 0 (0 + 2 + 2 = 4) but not at x = 1.
bool POIGrid::FitsOnGrid(const POIObject& a_obj, IntVector2 a_point) const {
  return WithinGridBounds(a_point) && a_point.X + Origin.X + a_obj.Size.X <= m_sizeX &&
         a_point.Y + Origin.Y + a_obj.Size.Y <= m_sizeY;
}

// An object also blocks itself, so take it out with RemoveObject before placing it on cells it
// already covers.
bool POIGrid::RoomForObject(const POIObject& a_obj, IntVector2 a_point) const {
  if (!FitsOnGrid(a_obj, a_point)) return false;
  const bool isMonster = a_obj.Type().Is(POIMonsterGroup::StaticType());
  const bool isRoad = a_obj.Type().Is(POIRoad::StaticType());
  for (int32_t i = 0; i < a_obj.Size.X; ++i) {
    for (int32_t j = 0; j < a_obj.Size.Y; ++j) {
      POIObject* there = Cell(a_point.X + Origin.X + i, a_point.Y + Origin.Y + j);
      const bool isFree = !there || (isMonster && As<POIRoad>(there)) || (isRoad && As<POIMonsterGroup>(there));
      if (!isFree) return false;
    }
  }
  return true;
}

// On failure neither the grid nor the object has been changed, because the room is checked before
// anything is written.
bool POIGrid::AddObject(Ref<POIObject> a_obj, IntVector2 a_point) {
  if (!RoomForObject(*a_obj, a_point)) return false;
  const IntVector2 base{a_point.X + Origin.X, a_point.Y + Origin.Y};
  a_obj->Location = a_point;
  Ref<POIObject>& cell = Grid[Index(base.X, base.Y)];
  // The road object is not stored here: the group stays in the cell and its flag stands for the
  // road.
  if (auto* group = As<POIMonsterGroup>(cell.Get()); group && a_obj->Type().Is(POIRoad::StaticType())) {
    group->OnRoad = true;
    return true;
  }
  // This also puts a placeholder into the base cell, which the object itself replaces at the end.
  // A 2 by 2 building thus leaves three placeholders.
  if (a_obj->Size.X >= 2 || a_obj->Size.Y >= 2) {
    for (int32_t i = 0; i < a_obj->Size.X; ++i) {
      for (int32_t j = 0; j < a_obj->Size.Y; ++j) {
        const auto placeholder = New<POILargeObjectPlaceholder>();
        placeholder->BaseObject = a_obj;
        placeholder->BaseLocation = base;
        Grid[Index(base.X + i, base.Y + j)] = placeholder;
      }
    }
  }
  // Must come before the next assignment, which overwrites the road in the cell.
  if (auto* group = As<POIMonsterGroup>(a_obj.Get()); group && As<POIRoad>(cell.Get())) group->OnRoad = true;
  cell = std::move(a_obj);
  return true;
}

// With a_realObject set, a placeholder is returned as such; otherwise the large object it belongs
// to is returned.
POIObject* POIGrid::GetObject(IntVector2 a_point, bool a_realObject) const {
  if (!WithinGridBounds(a_point)) return nullptr;
  POIObject* object = Cell(a_point.X + Origin.X, a_point.Y + Origin.Y);
  const auto* placeholder = As<POILargeObjectPlaceholder>(object);
  return placeholder && !a_realObject ? placeholder->BaseObject.Get() : object;
}

// Accepts any cell of a large object and frees all of them. Returns null for an empty cell or one
// outside the grid.
Ref<POIObject> POIGrid::RemoveObject(IntVector2 a_point) {
  if (!WithinGridBounds(a_point)) return nullptr;
  IntVector2 base{a_point.X + Origin.X, a_point.Y + Origin.Y};
  Ref<POIObject> object = Cell(base.X, base.Y);
  if (const auto* placeholder = As<POILargeObjectPlaceholder>(object.Get())) {
    // BaseLocation is counted from 0, unlike Location, so Origin must not be added again.
    base = placeholder->BaseLocation;
    object = placeholder->BaseObject;
  }
  if (!object) return nullptr;
  // Puts a new road in the group's place and resets the flag, so that the group does not carry the
  // road to its next cell.
  if (auto* group = As<POIMonsterGroup>(object.Get()); group && group->OnRoad) {
    const auto road = New<POIRoad>();
    road->Location = group->Location;
    Grid[Index(base.X, base.Y)] = road;
    group->OnRoad = false;
    return object;
  }
  for (int32_t i = 0; i < object->Size.X; ++i) {
    for (int32_t j = 0; j < object->Size.Y; ++j) Grid[Index(base.X + i, base.Y + j)] = nullptr;
  }
  return object;
}

// Empties only the cells; the size, the saved lists and the building lookup stay.
void POIGrid::Clear() {
  std::ranges::fill(Grid, nullptr);
}

// Aligns the two grids at their origins and adds to what is already here. Objects that do not fit
// or meet an occupied cell are silently left out, as the result of AddObject is ignored.
void POIGrid::Copy(const POIGrid& a_fromGrid) {
  for (int32_t x = -Origin.X; x < m_sizeX - Origin.X; ++x) {
    for (int32_t y = -Origin.Y; y < m_sizeY - Origin.Y; ++y) {
      const POIObject* object = a_fromGrid.GetObject(x, y, true);
      if (object && !object->IsPlaceHolder()) AddObject(object->Copy(), x, y);
    }
  }
}

// Moves the same objects into the new grid and changes their Location, so the old grid should no
// longer be used afterwards.
Ref<POIGrid> POIGrid::Rotate(RotateDirection a_direction) {
  const auto turned = New<POIGrid>(m_sizeY, m_sizeX);
  const IntVector2 origin = turned->Origin;
  const bool isRight = a_direction == RotateDirection::Right;
  for (int32_t x = 0; x < m_sizeX; ++x) {
    for (int32_t y = 0; y < m_sizeY; ++y) {
      Ref<POIObject> object = Cell(x, y);
      // Placeholders are skipped because AddObject creates new ones for each building.
      if (!object || object->IsPlaceHolder()) continue;
      const bool isBuilding = object->Type().Is(POIBuilding::StaticType());
      const IntVector2 size = isBuilding ? object->Size : IntVector2{1, 1};
      // The far corner of a building becomes its new base, hence the size in the formula. On a 4
      // by 4 grid, a 2 by 2 building at (0, 1) moves to (1, 0) for Right and to (1, 2) otherwise.
      const IntVector2 to = isRight ? IntVector2{m_sizeY - y - size.Y, x} : IntVector2{y, m_sizeX - x - size.X};
      const IntVector2 place{to.X - origin.X, to.Y - origin.Y};
      if (isBuilding) {
        turned->AddObject(std::move(object), place);
      } else {
        object->Location = place;
        turned->Grid[turned->Index(to.X, to.Y)] = std::move(object);
      }
    }
  }
  return turned;
}

void POIGrid::SetWallsTier(int32_t a_tier) {
  for (const Ref<POIObject>& object : Grid) {
    if (auto* wall = As<POIWall>(object.Get())) wall->Tier = a_tier;
  }
}

// The first wall found speaks for all of them; without walls the result is 1.
int32_t POIGrid::GetWallsTier() const {
  for (const Ref<POIObject>& object : Grid) {
    if (const auto* wall = As<POIWall>(object.Get())) return wall->Tier;
  }
  return 1;
}

// --- Buildings ---

POIBuilding* POIGrid::FindBuildingByID(int32_t a_id) const {
  const auto found = std::ranges::find(Buildings, a_id, [](const Ref<POIBuilding>& a) { return a->m_id; });
  return found == Buildings.end() ? nullptr : found->Get();
}

// Call this before GetBuildingByID and again after buildings change, because the lookup is not
// updated elsewhere here. If two buildings share an id, the later one wins.
void POIGrid::ScrapeGridForBuildings() {
  m_buildingLookup.clear();
  for (const Ref<POIBuilding>& building : GetBuildings()) m_buildingLookup[building->m_id] = building;
}

POIBuilding* POIGrid::GetBuildingByID(int32_t a_id) const {
  const auto found = m_buildingLookup.find(a_id);
  return found == m_buildingLookup.end() ? nullptr : found->second.Get();
}

std::vector<Ref<POIBuilding>> POIGrid::GetBuildings() const {
  std::vector<Ref<POIBuilding>> result;
  for (const Ref<POIObject>& object : Grid) {
    if (auto* building = As<POIBuilding>(object.Get())) result.emplace_back(building);
  }
  return result;
}

// --- Saving and loading ---

static constexpr int32_t c_gateBit = 0x80;
// Tiers up to 63 survive saving and loading; higher bits are cut off when read.
static constexpr int32_t c_tierBits = 0x3F;

void POIGrid::PreSave() {
  Dimensions = {m_sizeX, m_sizeY};
  Buildings.clear();
  Monsters.clear();
  EncodedMap.clear();
  EncodedWalls.clear();
  // Writes one letter and two hex digits per cell, so cell i has its digits at 2 * i. A gate of
  // tier 5 becomes G and 85. Placeholders are saved as empty cells.
  for (const Ref<POIObject>& object : Grid) {
    char kind = '.';
    int32_t wall = 0;
    if (As<POIRoad>(object.Get())) {
      kind = 'R';
    } else if (const auto* gate = As<POIGate>(object.Get())) {
      kind = 'G';
      wall = gate->Tier | c_gateBit;
    } else if (const auto* plain = As<POIWall>(object.Get())) {
      kind = 'W';
      wall = plain->Tier;
    } else if (auto* building = As<POIBuilding>(object.Get())) {
      kind = 'B';
      Buildings.emplace_back(building);
    } else if (auto* group = As<POIMonsterGroup>(object.Get())) {
      kind = 'M';
      Monsters.emplace_back(group);
    }
    EncodedMap += kind;
    EncodedWalls += fmt::format("{:02X}", wall & 0xFF);
  }
}

// Reads a byte such as 8A as 8 * 16 + 10 = 138. Missing or invalid digits give 0, which PlaceWalls
// takes as no wall. The | 0x20 turns capital letters into small ones.
static int32_t ReadDigits(const std::string& a_text, size_t a_at) {
  int32_t value = 0;
  for (size_t i = a_at; i < a_at + 2; ++i) {
    if (i >= a_text.size() || !std::isxdigit(static_cast<unsigned char>(a_text[i]))) return 0;
    const char digit = a_text[i];
    value = value * 16 + (digit <= '9' ? digit - '0' : (digit | 0x20) - 'a' + 10);
  }
  return value;
}

void POIGrid::PlaceWalls() {
  // The smaller size guards against a map text that does not match the dimensions.
  for (size_t i = 0; i < std::min(EncodedMap.size(), Grid.size()); ++i) {
    Ref<POIObject> object;
    if (EncodedMap[i] == 'R') {
      object = New<POIRoad>();
    } else if (EncodedMap[i] == 'W' || EncodedMap[i] == 'G') {
      const int32_t code = ReadDigits(EncodedWalls, 2 * i);
      if (code < 1) continue;
      const Ref<POIWall> wall = code & c_gateBit ? Ref<POIWall>(New<POIGate>()) : New<POIWall>();
      wall->Tier = code & c_tierBits;
      object = wall;
    } else {
      continue;
    }
    const auto cell = static_cast<int32_t>(i);
    // Cells are stored column by column: with 4 rows and the origin at (2, 2), cell 6 is column 1,
    // row 2, and so lies at (-1, 0).
    object->Location = {cell / m_sizeY - Origin.X, cell % m_sizeY - Origin.Y};
    Grid[i] = std::move(object);
  }
}

void POIGrid::PostLoad() {
  SetSize(Dimensions.X, Dimensions.Y);
  // Creates missing managers, because layouts are also loaded outside of a running game.
  CoreManager::Ensure<UnitManager>();
  CoreManager::Ensure<BuildingManager>();
  PlaceWalls();
  // The saved counter is replaced by the highest id in use.
  m_nextBuildingID = 0;
  for (const Ref<POIBuilding>& building : Buildings) {
    m_nextBuildingID = std::max(m_nextBuildingID, building->m_id);
    AddObject(building, building->Location);
  }
  // A second pass, so that the counter covers every saved id before new ones are requested.
  for (const Ref<POIBuilding>& building : Buildings) {
    if (building->m_id == 0) building->RequestBuildingID(*this);
  }
  // Comes after PlaceWalls, so that AddObject finds the road under a group and sets its flag.
  for (const Ref<POIMonsterGroup>& group : Monsters) {
    if (const UnitTemplate* unit = group->Template()) group->DebugName = unit->DebugName;
    AddObject(group, group->Location);
  }
}

}  // namespace qorv
