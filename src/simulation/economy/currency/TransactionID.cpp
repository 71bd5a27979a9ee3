#include "simulation/economy/currency/TransactionID.h"

#include "foundation/ids/GUID.h"

namespace qorv {

std::string GenerateTransactionID() {
  GUID id;
  id.GenerateID();
  return id.ToString() + "-GC";
}

}  // namespace qorv
