// A downloaded avatar or guild banner. All players and guilds with the same URL share one texture.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

struct SharedPicture final : Object {
  SharedPicture();
  ~SharedPicture() override;
  static Ref<SharedPicture> Of(const std::string& a_url);

  Ref<Texture> texture;  // null until loaded
  bool isLoading = false;
};

}  // namespace qorv
