/*
 * Registers the user type and its picture parameters, and compares two sets of parameters by type
 * and size.
 */
#include "services/login/SocialUser.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SocialUser) {}
QORV_DESCRIBE(SocialUser::ImageLoadParams) {
  type.In<SocialUser>();
}

bool SocialUser::ImageLoadParams::Equals(const SocialImageLoadParams& a_other) const {
  const auto* other = dynamic_cast<const ImageLoadParams*>(&a_other);
  return other && other->Size == Size;
}

}  // namespace qorv
