// Whatever stands on a tile of a town's grid: a building, a wall, a gate, a road, or a plot with nothing but grass. It
// is there once for all tiles that it covers.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class LogSubSystem;
class TargetableInstance;

class TileOccupant : public Object {
  QORV_TYPE(TileOccupant, Object)
 public:
  // The codes of stored layouts.
  static constexpr int32_t ENCODING_UNASSIGNED = 255;
  static constexpr int32_t ENCODING_TILEMASK = 255;
  static constexpr int32_t ENCODING_SHAPEMASK = 15;
  static constexpr int32_t ENCODING_EMPTY = 16777215;
  static constexpr int32_t ENCODING_ROTMASK = 3;
  static constexpr int32_t ENCODING_VARIANTMASK = 3;
  static constexpr int ENCODING_ROTOFFSET = 4;
  static constexpr int ENCODING_VARIANTOFFSET = 6;
  static constexpr int ENCODING_ROADOFFSET = 16;
  static LogSubSystem& SubSys;

  ~TileOccupant() override;

  IntVector2 GridPos;  // of its lowest tile, from the middle of the grid
  FixedVector2 GridPosFixedVector() const { return {GridPos.X, GridPos.Y}; }

  virtual int32_t Width() const { return 1; }
  virtual int32_t Height() const { return 1; }
  virtual bool BlocksRoadPainting() const { return false; }
  virtual bool ShouldAddToPathGraph() const { return false; }
  virtual void Destroy() = 0;  // ends only what shows it
  virtual bool NeedCreateMesh() const = 0;
  virtual void CreateMesh() = 0;
  virtual Ref<TileOccupant> Clone() const = 0;  // shares what it refers to
  // False, with the values unchanged, for what layouts store as a record.
  virtual bool EncodeTileValues(int32_t& a_wallValue, int32_t& a_roadValue) const = 0;

  TargetableInstance* GetShield() const;  // the first one
  void AddShield(Ref<TargetableInstance> a_shield);
  void RemoveShield(const TargetableInstance* a_shield);
  void ClearShields() { m_shields.clear(); }

 protected:
  TileOccupant();
  explicit TileOccupant(IntVector2 a_gridPos);
  TileOccupant(const TileOccupant&);

 private:
  std::vector<Ref<TargetableInstance>> m_shields;
};

}  // namespace qorv
