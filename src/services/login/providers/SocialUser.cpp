#include "services/login/providers/SocialUser.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SocialUser) {
  type.Implements<IUserProfileExt>();
}
QORV_DESCRIBE(SocialUser::ImageLoadParams) {
  type.In<SocialUser>();
}

bool SocialUser::ImageLoadParams::Equals(const SocialImageLoadParams& a_other) const {
  const auto* other = dynamic_cast<const ImageLoadParams*>(&a_other);
  return other && other->Size == Size;
}

SocialUser::SocialUser() = default;
SocialUser::~SocialUser() = default;

void SocialUser::LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) {
  const Ref<ImageLoadParams> params = As<ImageLoadParams>(a_params);
  if (!params) {
    if (a_onLoaded) a_onLoaded(false);
    return;
  }
  if (m_loadingImage && !m_cachedImageParams->Equals(*params)) {
    m_imageRequests.push_back({std::move(a_onLoaded), params});
    return;
  }
  if (IsImageLoaded(params.Get())) {
    if (a_onLoaded) a_onLoaded(true);
    return;
  }
  if (a_onLoaded) m_onLoadComplete.push_back(std::move(a_onLoaded));
  if (std::exchange(m_loadingImage, true)) return;
  m_cachedImageParams = params;
  LoadImageFromAccount(params->Size,
                       [self = Ref<SocialUser>(this)](Ref<Texture> a_image) { self->OnImage(std::move(a_image)); });
}

void SocialUser::OnImage(Ref<Texture> a_image) {
  m_loadingImage = false;
  m_cachedImage = std::move(a_image);
  const bool isLoaded = m_cachedImage != nullptr;
  for (const auto& onLoaded : std::exchange(m_onLoadComplete, {})) onLoaded(isLoaded);
  if (m_loadingImage || m_imageRequests.empty()) return;  // a callback has started another request
  const LoadImageRequest next = std::move(m_imageRequests.front());
  m_imageRequests.pop_front();
  LoadImage(next.m_params, next.OnRequestFinished);
}

bool SocialUser::IsImageLoaded(const SocialImageLoadParams* a_params) const {
  return !m_loadingImage && m_cachedImage && a_params && m_cachedImageParams->Equals(*a_params);
}

void SocialUser::ClearImage() {
  m_cachedImage = nullptr;
  if (!m_loadingImage) return;
  m_imageRequests.clear();
  m_onLoadComplete.emplace_back([this](bool) { ClearImage(); });
}

}  // namespace qorv
