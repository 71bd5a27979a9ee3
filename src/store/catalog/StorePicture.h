// What items and categories of the catalog have in common: a picture on the web, which they load when somebody wants to
// show it. Several may wait for the same one.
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
  using ImageCallback = std::function<void(const Ref<Texture>&)>;  // may get none

  std::string imagePath;                               // an address; empty: there is none
  const Ref<Texture>& icon() const { return m_icon; }  // once it is loaded
  bool preferLocalIcon = false;                        // look on the device before the web

  StorePicture();
  StorePicture(const StorePicture& a_other);
  ~StorePicture() override;

  // The callback may be none. The number takes it back.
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
