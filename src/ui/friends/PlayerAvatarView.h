// Shows an avatar: the player's own picture, or one of PlayerAvatarSelectionView.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "services/friends/AvatarData.h"

namespace qorv {

class TexturePicture;

class PlayerAvatarView final : public Component {
  QORV_TYPE(PlayerAvatarView, Component)
 public:
  PlayerAvatarView();
  ~PlayerAvatarView() override;

  Event<PlayerAvatarView*> del_OnClicked;
  void OnClicked() { del_OnClicked.Raise(this); }

  void UpdateView(Ref<qorv::AvatarData> a_avatarData, bool a_isSelected);
  void UpdateView(const PlayerAvatarView& a_avatar);  // copies the avatar of another view
  void Clear();
  void SetAvatarImage(const Ref<Texture>& a_picture);
  void ShowAvatarImage(bool a_isShown);
  void SetSelected(bool a_isSelected);
  bool IsSelected() const;
  bool SelectIfCurrentGuildBanner(const std::string& a_key);
  qorv::AvatarData* AvatarData() const { return m_avatarData.Get(); }  // may be null
  std::string Key() const { return m_avatarData ? m_avatarData->Key() : ""; }
  std::string URL() const { return m_avatarData ? m_avatarData->URL() : ""; }
  Ref<Texture> CachedTexture() const;  // null until the picture is loaded

  void OnDestroyed() override { Clear(); }

 private:
  void SetLoadedImage();

  // Set by the .tree file.
  Ref<TexturePicture> m_AvatarIconImage;
  Ref<SceneObject> m_selectedImage;
  Ref<SceneObject> m_loadingObject;

  Ref<qorv::AvatarData> m_avatarData;
};

}  // namespace qorv
