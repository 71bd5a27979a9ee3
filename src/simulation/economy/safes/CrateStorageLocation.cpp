#include "simulation/economy/safes/CrateStorageLocation.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CrateStorageLocation) {
  type.Name("StorageLocation");
  QORV_MEMBERS(CrateStorageLocation, Locksmith, Survival, Guild, PurchaseStorage, None);
}

}  // namespace qorv
