// Base class of Item and ItemCategory, with an image from the web. LoadImage loads it; several callers can wait for the
// same image.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

class StorePicture : public Object {
  QORV_TYPE(StorePicture, Object)
 public:
  using ImageCallback = std::function<void(const Ref<Texture>&)>;  // the texture may be null

  std::string imagePath;                               // URL; empty: no image
  const Ref<Texture>& icon() const { return m_icon; }  // null until the image is loaded
  bool preferLocalIcon = false;                        // search on the device first

  StorePicture();
  StorePicture(const StorePicture& a_other);
  ~StorePicture() override;

  // Returns a number for CancelLoadImage. a_callback may be null.
  uint32_t LoadImage(ImageCallback a_callback);
  void CancelLoadImage(uint32_t a_number);
  void UpdateImage(const Ref<Texture>& a_texture);
  void ClearImage();

 private:
  struct Waiting {
    uint32_t number;
    ImageCallback callback;
  };

  virtual std::string CacheName() const = 0;
  void OnLoaded(const Ref<Texture>& a_texture);

  Ref<Texture> m_icon;
  std::vector<Waiting> m_callbacks;
  bool m_isLoading = false;
};

}  // namespace qorv
