// The occupant of a tile: a building, a wall, a gate, a road or an empty plot. An occupant that covers several tiles
// exists only once.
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
  // Values and masks of the stored layout.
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

  IntVector2 GridPos;  // lowest tile; (0, 0) is the middle of the grid
  FixedVector2 GridPosFixedVector() const { return {GridPos.X, GridPos.Y}; }

  virtual int32_t Width() const { return 1; }
  virtual int32_t Height() const { return 1; }
  virtual bool BlocksRoadPainting() const { return false; }
  virtual bool ShouldAddToPathGraph() const { return false; }
  virtual void Destroy() = 0;  // destroys only the view
  virtual bool NeedCreateMesh() const = 0;
  virtual void CreateMesh() = 0;
  virtual Ref<TileOccupant> Clone() const = 0;  // shallow copy
  // Returns false and changes nothing if the layout stores the occupant as a record.
  virtual bool EncodeTileValues(int32_t& a_wallValue, int32_t& a_roadValue) const = 0;

  TargetableInstance* GetShield() const;  // the first shield; may be null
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
