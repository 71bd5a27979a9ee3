#include "services/guild/BannerPictures.h"

#include <map>

#include "engine/view/Texture.h"

namespace qorv {

static std::map<std::string, Ref<Texture>>& All() {
  static std::map<std::string, Ref<Texture>> s_pictures;
  return s_pictures;
}

Ref<Texture> BannerPictures::Find(const std::string& a_url) {
  const auto found = All().find(a_url);
  return found == All().end() ? nullptr : found->second;
}
void BannerPictures::Keep(const std::string& a_url, Ref<Texture> a_picture) {
  constexpr size_t c_most = 200;  // the services offer a few dozen
  if (All().size() >= c_most) All().clear();
  if (a_picture) All()[a_url] = std::move(a_picture);
}

}  // namespace qorv
