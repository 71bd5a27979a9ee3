// Goods that were paid for, or given by mail, and not yet confirmed by the game server.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

struct OwedProduct {
  std::string transRefNum;
  std::string product;
  int32_t quantity = 0;
  std::string sku;
  std::string mailKey;  // empty for what was bought
};

}  // namespace qorv
