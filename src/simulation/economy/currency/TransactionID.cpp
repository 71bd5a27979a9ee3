/*
 * Builds a transaction id from a new GUID and the suffix "-GC".
 */
#include "simulation/economy/currency/TransactionID.h"

#include "foundation/files/Cipher.h"

namespace qorv {

std::string GenerateTransactionID() {
  return Cipher::NewGuid() + "-GC";
}

}  // namespace qorv
