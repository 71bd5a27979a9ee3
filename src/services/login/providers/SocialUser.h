// A user of a provider that has pictures. One picture is kept, that of the size which was asked for last; who asks for
// it while it is on its way shares the load, and another size waits until that has ended.
#pragma once

#include <deque>

#include "services/login/LoginInterfaces.h"

namespace qorv {

class SocialUser : public Object, public virtual IUserProfileExt {
  QORV_TYPE(SocialUser, Object)
 public:
  enum class ImageSize : int32_t { Small, Normal };

  class ImageLoadParams final : public SocialImageLoadParams {
    QORV_TYPE(ImageLoadParams, SocialImageLoadParams)
   public:
    explicit ImageLoadParams(ImageSize a_size) : Size(a_size) {}
    bool Equals(const SocialImageLoadParams& a_other) const override;
    const ImageSize Size;
  };

  SocialUser();
  ~SocialUser() override;

  const Ref<Texture>& CachedImage() const { return m_cachedImage; }  // may be none

  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;
  // Who waits for the picture that is on its way still hears of it; then it goes, too. Who waits for another size
  // hears nothing.
  void ClearImage() override;

 protected:
  // Answers once; none when there is no picture.
  virtual void LoadImageFromAccount(ImageSize a_size, std::function<void(Ref<Texture>)> a_onLoaded) = 0;

 private:
  struct LoadImageRequest {
    std::function<void(bool)> OnRequestFinished;
    Ref<ImageLoadParams> m_params;
  };
  void OnImage(Ref<Texture> a_image);

  std::vector<std::function<void(bool)>> m_onLoadComplete;
  std::deque<LoadImageRequest> m_imageRequests;  // for other sizes
  Ref<Texture> m_cachedImage;
  Ref<ImageLoadParams> m_cachedImageParams;  // of the picture, or of the load
  bool m_loadingImage = false;
};

}  // namespace qorv
