// The size of tiles in world units. Path finding uses quarter tiles, and positions snap to half tiles.
#pragma once

#include "foundation/math/FixedValue.h"

namespace qorv {

inline constexpr FixedValue TILE_SIZE{11};
inline constexpr FixedValue INV_TILE_SIZE = FixedValue::ONE / TILE_SIZE;
inline constexpr FixedValue TILE_SIZE_SQR = TILE_SIZE * TILE_SIZE;
inline constexpr FixedValue HALF_TILE_SIZE = TILE_SIZE * FixedValue::POINTFIVE;
inline constexpr FixedValue HALF_TILE_SIZE_SQR = HALF_TILE_SIZE * HALF_TILE_SIZE;
inline constexpr FixedValue QUARTER_TILE_SIZE = HALF_TILE_SIZE * FixedValue::POINTFIVE;
inline constexpr FixedValue EIGHTH_TILE_SIZE = QUARTER_TILE_SIZE * FixedValue::POINTFIVE;

}  // namespace qorv
