// A user of a provider that has pictures. Only one picture is stored, in the size that was requested last. Requests for
// the same size share one download; requests for another size wait until it has finished.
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

  const Ref<Texture>& CachedImage() const { return m_cachedImage; }  // may be null

  void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) override;
  bool IsImageLoaded(const SocialImageLoadParams* a_params) const override;
  // If the picture is still being loaded, callbacks that wait for it are called, and the picture is cleared after that.
  // Callbacks that wait for another size are not called.
  void ClearImage() override;

 protected:
  // Must call a_onLoaded once, with null if there is no picture.
  virtual void LoadImageFromAccount(ImageSize a_size, std::function<void(Ref<Texture>)> a_onLoaded) = 0;

 private:
  struct LoadImageRequest {
    std::function<void(bool)> OnRequestFinished;
    Ref<ImageLoadParams> m_params;
  };
  void OnImage(Ref<Texture> a_image);

  std::vector<std::function<void(bool)>> m_onLoadComplete;
  std::deque<LoadImageRequest> m_imageRequests;  // waiting for other sizes
  Ref<Texture> m_cachedImage;
  Ref<ImageLoadParams> m_cachedImageParams;  // of the stored picture, or of the one that is being loaded
  bool m_loadingImage = false;
};

}  // namespace qorv
