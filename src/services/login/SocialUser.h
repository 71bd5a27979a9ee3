// A user of a provider that has pictures.
#pragma once

#include "services/login/LoginInterfaces.h"

namespace qorv {

class SocialUser : public Object, public virtual IUserProfileExt {
  QORV_TYPE(SocialUser, Object)
 public:
  enum class ImageSize : int32_t { Small, Normal };

  // Size is const, so a request can't change after it has been made.
  class ImageLoadParams final : public SocialImageLoadParams {
    QORV_TYPE(ImageLoadParams, SocialImageLoadParams)
   public:
    explicit ImageLoadParams(ImageSize a_size) : Size(a_size) {}
    // False for parameters of another type. Within this type, Small equals Small but not Normal.
    bool Equals(const SocialImageLoadParams& a_other) const override;
    const ImageSize Size;
  };
};

}  // namespace qorv
