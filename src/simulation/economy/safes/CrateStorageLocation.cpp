#include "simulation/economy/safes/CrateStorageLocation.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CrateStorageLocation) {
  using enum CrateStorageLocation;
  type.Name("StorageLocation");
  type.Members("Locksmith, Survival, Guild, PurchaseStorage, None",
               {Locksmith, Survival, Guild, PurchaseStorage, None});
}

}  // namespace qorv
