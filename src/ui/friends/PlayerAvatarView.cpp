#include "ui/friends/PlayerAvatarView.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(PlayerAvatarView) {
  QORV_FIELDS(m_AvatarIconImage, m_selectedImage, m_loadingObject);
  QORV_METHODS(OnClicked);
}

PlayerAvatarView::PlayerAvatarView() = default;
PlayerAvatarView::~PlayerAvatarView() = default;

void PlayerAvatarView::UpdateView(Ref<qorv::AvatarData> a_avatarData, bool a_isSelected) {
  Clear();
  SetSelected(a_isSelected);
  m_avatarData = std::move(a_avatarData);
  if (!m_avatarData) return;
  SetLoadedImage();
  m_avatarData->OnImageLoaded.Add(this, &PlayerAvatarView::SetLoadedImage);
}
void PlayerAvatarView::UpdateView(const PlayerAvatarView& a_avatar) {
  const Ref<Texture> picture = a_avatar.CachedTexture();
  UpdateView(New<qorv::AvatarData>(a_avatar.Key(), a_avatar.URL()), IsSelected());
  SetAvatarImage(picture);
}
void PlayerAvatarView::Clear() {
  if (m_avatarData) m_avatarData->OnImageLoaded.Remove(this, &PlayerAvatarView::SetLoadedImage);
  m_avatarData = nullptr;
  ShowAvatarImage(false);
  SetSelected(false);
  UIUtils::SetActive(m_loadingObject, true);
}

void PlayerAvatarView::SetLoadedImage() {
  if (m_avatarData && m_avatarData->Loaded()) SetAvatarImage(m_avatarData->CachedTexture());
}
void PlayerAvatarView::SetAvatarImage(const Ref<Texture>& a_picture) {
  if (!m_AvatarIconImage || !a_picture) return;
  m_AvatarIconImage->SetTexture(a_picture);
  ShowAvatarImage(true);
  UIUtils::SetActive(m_loadingObject, false);
}
void PlayerAvatarView::ShowAvatarImage(bool a_isShown) {
  UIUtils::SetEnabled(m_AvatarIconImage, a_isShown);
}
void PlayerAvatarView::SetSelected(bool a_isSelected) {
  UIUtils::SetActive(m_selectedImage, a_isSelected);
}
bool PlayerAvatarView::IsSelected() const {
  return m_selectedImage && m_selectedImage->Shown();
}
bool PlayerAvatarView::SelectIfCurrentGuildBanner(const std::string& a_key) {
  const bool isCurrent = Key() == a_key;
  SetSelected(isCurrent);
  return isCurrent;
}

Ref<Texture> PlayerAvatarView::CachedTexture() const {
  return m_avatarData ? m_avatarData->CachedTexture() : nullptr;
}

}  // namespace qorv
