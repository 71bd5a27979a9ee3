// Creates a unique transaction id. All changes of balances that belong together share one id.
#pragma once

#include <string>

namespace qorv {

std::string GenerateTransactionID();

}  // namespace qorv
