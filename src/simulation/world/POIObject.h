// The objects in the battle layout of a point of interest: roads, walls, gates, buildings and groups of monsters.
// Positions are relative to the centre of the layout. POIGrid holds the objects.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingTemplate;
class POIGrid;
class UnitTemplate;

class POIObject : public Object {
  QORV_TYPE(POIObject, Object)
 public:
  static constexpr float c_labelWidth = 60.0f;

  virtual std::string Label() const { return "Unknown"; }
  virtual bool IsPlaceHolder() const { return false; }
  virtual Color DefaultColor() const;
  virtual Ref<POIObject> Copy() const { return New<POIObject>(); }

  int32_t Width() const { return Size.X; }
  int32_t Height() const { return Size.Y; }
  // The position in the town, which is the layout mirrored top to bottom.
  IntVector2 GameLocation() const { return {Location.X, -Location.Y - Size.Y}; }

  IntVector2 Size{1, 1};
  IntVector2 Location;  // the cell with the lowest coordinates
};

class POIRoad : public POIObject {
  QORV_TYPE(POIRoad, POIObject)
 public:
  std::string Label() const override { return "Road"; }
  Color DefaultColor() const override;
  Ref<POIObject> Copy() const override { return New<POIRoad>(); }
};

class POIWall : public POIObject {
  QORV_TYPE(POIWall, POIObject)
 public:
  static constexpr int32_t MAX_WALL_TIER = 10;

  std::string Label() const override { return "Wall"; }
  Color DefaultColor() const override;
  Ref<POIObject> Copy() const override;

  int32_t Tier = 0;
};

class POIGate : public POIWall {
  QORV_TYPE(POIGate, POIWall)
 public:
  std::string Label() const override { return "Gate"; }
  Color DefaultColor() const override;
  Ref<POIObject> Copy() const override;
};

class POIBuilding : public POIObject {
  QORV_TYPE(POIBuilding, POIObject)
 public:
  POIBuilding();
  POIBuilding(int32_t a_templateID, IntVector2 a_size, int32_t a_maxTier, int32_t a_id, bool a_mainPOIBuilding);
  ~POIBuilding() override;

  std::string Label() const override { return Identifier(); }
  Color DefaultColor() const override;
  // Does not copy m_starValue, ResourcesAvail and SupportBuildingIDs.
  Ref<POIObject> Copy() const override;

  int32_t StarValue() const { return m_starValue < 1 ? 1 : m_starValue; }
  void SetStarValue(int32_t a_value) { m_starValue = a_value; }
  int32_t BuildingID() const { return m_id; }
  BuildingTemplate* Template() const;
  std::string Identifier() const;
  int32_t MaxTier() const;
  int32_t SetDefaultHP();
  void RequestBuildingID(POIGrid& a_grid);

  int32_t Tier = 1;  // for a defence tower, its level
  int32_t HP = 0;
  std::vector<uint8_t> ResourcesAvail;
  int32_t LootTemplateID = 0;
  bool IsDefenseTower = false;  // TemplateID is the id of a defence tower
  bool MainPOIBuilding = false;
  int32_t m_starValue = 0;
  int32_t TemplateID = 0;
  int32_t m_id = 0;
  std::vector<int32_t> SupportBuildingIDs;

 private:
  mutable Ref<BuildingTemplate> m_template;
};

class POIMonsterGroup : public POIObject {
  QORV_TYPE(POIMonsterGroup, POIObject)
 public:
  POIMonsterGroup();
  explicit POIMonsterGroup(const UnitTemplate* a_unitTemplate);
  ~POIMonsterGroup() override;

  std::string Label() const override { return DebugName.empty() ? "Monster Group" : DebugName; }
  Color DefaultColor() const override;
  Ref<POIObject> Copy() const override;

  UnitTemplate* Template() const;
  int32_t Count() const { return m_count; }
  void SetCount(int32_t a_count) { m_count = a_count < 1 ? 1 : a_count; }
  int32_t Level() const { return m_level; }
  void SetLevel(int32_t a_level) { m_level = a_level < 1 ? 1 : a_level; }
  bool Wander() const { return m_wander; }
  void SetWander(bool a_wander) { m_wander = a_wander; }
  bool UseRoads() const { return m_useRoads; }
  void SetUseRoads(bool a_useRoads) { m_useRoads = a_useRoads; }

  std::string DebugName;
  int32_t TemplateID = 0;
  int32_t m_count = 0;
  int32_t m_level = 0;
  bool m_wander = false;
  bool m_useRoads = false;
  bool OnRoad = false;  // there is a road below, which is not a separate object

 private:
  mutable Ref<UnitTemplate> m_template;
};

// Fills the cells of a larger object, except for the cell with the lowest coordinates.
class POILargeObjectPlaceholder : public POIObject {
  QORV_TYPE(POILargeObjectPlaceholder, POIObject)
 public:
  bool IsPlaceHolder() const override { return true; }
  Color DefaultColor() const override;
  const TypeInfo* BaseObjectType() const { return BaseObject ? &BaseObject->Type() : nullptr; }

  Ref<POIObject> BaseObject;
  IntVector2 BaseLocation;  // indices that start at 0
};

}  // namespace qorv
