// The battle layout of a point of interest as a grid of cells. Saved layouts contain two strings, with the kind of each
// cell and the tier of each wall, and lists of the buildings and monsters. PostLoad creates the cells from these.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "simulation/world/POIObject.h"

namespace qorv {

class POIGrid : public Object {
  QORV_TYPE(POIGrid, Object)
 public:
  enum class RotateDirection : int32_t { None, Right, Left };

  POIGrid() : POIGrid(32, 32) {}
  POIGrid(int32_t a_sizeX, int32_t a_sizeY);

  int32_t SizeX() const { return m_sizeX; }
  int32_t SizeY() const { return m_sizeY; }
  // Takes indices that start at 0. All other functions take positions relative to the centre.
  POIObject* Cell(int32_t a_x, int32_t a_y) const { return Grid[Index(a_x, a_y)].Get(); }

  bool WithinGridBounds(IntVector2 a_point) const { return WithinGridBounds(a_point.X, a_point.Y); }
  bool WithinGridBounds(int32_t a_x, int32_t a_y) const;
  bool FitsOnGrid(const POIObject& a_obj, IntVector2 a_point) const;
  bool RoomForObject(const POIObject& a_obj, IntVector2 a_point) const;
  bool AddObject(Ref<POIObject> a_obj, int32_t a_x, int32_t a_y) { return AddObject(std::move(a_obj), {a_x, a_y}); }
  bool AddObject(Ref<POIObject> a_obj, IntVector2 a_point);
  // If the cell contains a placeholder, returns the placeholder itself if a_realObject is true, otherwise the object
  // that it stands for.
  POIObject* GetObject(IntVector2 a_point, bool a_realObject) const;
  POIObject* GetObject(int32_t a_x, int32_t a_y, bool a_realObject) const {
    return GetObject({a_x, a_y}, a_realObject);
  }
  Ref<POIObject> RemoveObject(IntVector2 a_point);
  void Clear();
  void Copy(const POIGrid& a_fromGrid);
  // Moves the objects into a new grid and returns it.
  Ref<POIGrid> Rotate(RotateDirection a_direction);
  void SetWallsTier(int32_t a_tier);
  int32_t GetWallsTier() const;

  int32_t GetNextBuildingID() { return ++m_nextBuildingID; }
  POIBuilding* FindBuildingByID(int32_t a_id) const;
  void ScrapeGridForBuildings();
  POIBuilding* GetBuildingByID(int32_t a_id) const;
  std::vector<Ref<POIBuilding>> GetBuildings() const;

  void PreSave();
  void PostLoad();

  std::vector<Ref<POIObject>> Grid;  // column by column
  IntVector2 Dimensions;             // the size when the layout was last saved
  std::string EncodedMap;
  std::string EncodedWalls;
  std::vector<Ref<POIBuilding>> Buildings;
  std::vector<Ref<POIMonsterGroup>> Monsters;
  int32_t m_nextBuildingID = 0;
  IntVector2 Origin;

 private:
  size_t Index(int32_t a_x, int32_t a_y) const { return static_cast<size_t>(a_x) * m_sizeY + a_y; }
  void SetSize(int32_t a_sizeX, int32_t a_sizeY);
  void PlaceWalls();

  int32_t m_sizeX = 0;
  int32_t m_sizeY = 0;
  std::map<int32_t, Ref<POIBuilding>> m_buildingLookup;
};
QORV_ENUM(POIGrid::RotateDirection)

}  // namespace qorv
