// The pictures of banners that were loaded, by where they are. Each look at a guild brings a new record, which would
// load its own once more.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

struct BannerPictures {
  static Ref<Texture> Find(const std::string& a_url);  // may be none
  static void Keep(const std::string& a_url, Ref<Texture> a_picture);
};

}  // namespace qorv
