// A cache of guild banners by URL. Without it, each new GuildInfo would download its banner again.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

struct BannerPictures {
  static Ref<Texture> Find(const std::string& a_url);  // may be null
  static void Keep(const std::string& a_url, Ref<Texture> a_picture);
};

}  // namespace qorv
