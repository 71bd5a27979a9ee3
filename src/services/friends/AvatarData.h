// An avatar that the player can choose: a picture provided by the game, or that of the player's account at a social
// network. The constructor starts loading it.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"

namespace qorv {

class Texture;

class AvatarData final : public Object {
  QORV_TYPE(AvatarData, Object)
 public:
  // If a_url is empty, a_key is the name of the social network.
  AvatarData(std::string a_key, std::string a_url);
  ~AvatarData() override;

  const std::string& Key() const { return m_key; }
  const std::string& URL() const { return m_url; }
  const Ref<Texture>& CachedTexture() const { return m_cachedTexture; }  // null until loaded
  bool Loaded() const { return m_loaded; }
  Event<> OnImageLoaded;  // raised once; never if loading fails

 private:
  static Routine LoadAvatarImage(Ref<AvatarData> a_self);
  void ImageLoaded(Ref<Texture> a_picture);

  const std::string m_key;
  const std::string m_url;
  Ref<Texture> m_cachedTexture;
  bool m_loaded = false;
};

}  // namespace qorv
