#include "foundation/collections/List_Extension.h"

#include <chrono>
#include <random>

namespace qorv {

int32_t List_Extension::NextRandom(int32_t a_limit) {
  static std::mt19937 m_listRandom(static_cast<uint32_t>(std::chrono::system_clock::now().time_since_epoch().count()));
  return std::uniform_int_distribution<int32_t>(0, a_limit - 1)(m_listRandom);
}

}  // namespace qorv
