// The shelves of the shop, for those who open it at one of them.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

enum class ShopShelf : int32_t { None, Token, Safes, DustMeteor, DustCrystal, Featured, Dust, Gold, ToiletPaper };
QORV_ENUM(ShopShelf)

}  // namespace qorv
