#include "engine/animation/NameHash.h"

#include "foundation/ids/HashAlgorithms.h"

namespace qorv {

// DJBHash returns 31 bits, so the result is never -1.
int32_t HashName(std::string_view a_name) {
  const auto hash = static_cast<int32_t>(HashAlgorithms::DJBHash(a_name));
  return hash == 0 ? 1 : hash;
}

}  // namespace qorv
