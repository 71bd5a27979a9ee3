// Where a crate is stored until it is opened.
#pragma once

#include "foundation/Object.h"

namespace qorv {

enum class CrateStorageLocation : int32_t { Locksmith, Survival, Guild, PurchaseStorage, None };
QORV_ENUM(CrateStorageLocation)

}  // namespace qorv
