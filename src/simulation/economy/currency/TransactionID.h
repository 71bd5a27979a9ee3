// Names one transaction: all changes of balances that belong together carry the same.
#pragma once

#include <string>

namespace qorv {

std::string GenerateTransactionID();

}  // namespace qorv
