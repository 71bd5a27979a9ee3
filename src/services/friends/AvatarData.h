// A picture that the player may choose for himself: one of the game's, or that of his account at another network. It
// is loaded at once.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"

namespace qorv {

class Texture;

class AvatarData final : public Object {
  QORV_TYPE(AvatarData, Object)
 public:
  // Without an address the key names the network.
  AvatarData(std::string a_key, std::string a_url);
  ~AvatarData() override;

  const std::string& Key() const { return m_key; }
  const std::string& URL() const { return m_url; }
  const Ref<Texture>& CachedTexture() const { return m_cachedTexture; }  // none before
  bool Loaded() const { return m_loaded; }
  Event<> OnImageLoaded;  // once

 private:
  static Routine LoadAvatarImage(Ref<AvatarData> a_self);
  void ImageLoaded(Ref<Texture> a_picture);

  const std::string m_key;
  const std::string m_url;
  Ref<Texture> m_cachedTexture;
  bool m_loaded = false;
};

}  // namespace qorv
