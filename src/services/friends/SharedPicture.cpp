#include "services/friends/SharedPicture.h"

#include <map>

#include "engine/view/Texture.h"

namespace qorv {

SharedPicture::SharedPicture() = default;
SharedPicture::~SharedPicture() = default;

Ref<SharedPicture> SharedPicture::Of(const std::string& a_url) {
  constexpr size_t c_most = 200;  // the services offer a few dozen; those of social networks are all different
  static std::map<std::string, Ref<SharedPicture>> s_pictures;
  if (s_pictures.size() >= c_most && !s_pictures.contains(a_url)) s_pictures.clear();
  Ref<SharedPicture>& picture = s_pictures[a_url];
  if (!picture) picture = New<SharedPicture>();
  return picture;
}

}  // namespace qorv
