// Goods that were bought or received by mail, but not yet confirmed by the game server.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

struct OwedProduct {
  std::string transRefNum;
  std::string product;
  int32_t quantity = 0;
  std::string sku;
  std::string mailKey;  // empty for purchases
};

}  // namespace qorv
