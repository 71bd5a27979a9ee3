// The categories of the shop. In a separate header for code that only opens the shop at a category.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

enum class ShopShelf : int32_t { None, Token, Safes, DustMeteor, DustCrystal, Featured, Dust, Gold, ToiletPaper };
QORV_ENUM(ShopShelf)

}  // namespace qorv
