// The player's own name and picture among the options. The name can be changed once, the picture at will.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class AvatarData;
class Button;
class Label;
class LocalizationText;
class PlayerAvatarView;
class TownNamer;

class PlayerProfileEditView final : public Component {
  QORV_TYPE(PlayerProfileEditView, Component)
 public:
  PlayerProfileEditView();
  ~PlayerProfileEditView() override;

  // --- Its buttons ---
  void OnBrowseAvatarIconsButtonClicked();
  void OnChangeNameClicked();
  void OnDisabledChangeNameClicked();  // says why

  void OnNewAvatarSelected(AvatarData* a_avatar);
  void CloseTownNamer();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void ShowPlayer();
  void OnPlayerReloaded();
  void ShowOwnPicture();
  void OnAvatarLoaded();
  void OnNameChangeSuccess(const std::string& a_newName);

  // Set in the tree.
  int32_t m_townNameUITID = 0;
  Ref<Label> m_townNameDisplayText;
  Ref<PlayerAvatarView> m_AvatarView;
  Ref<SceneObject> m_loadingSpinner;
  Ref<Button> m_nameChangeButton;
  Ref<LocalizationText> m_singleNameChangePromptLT;
  Ref<LocalizationText> m_disabledNameChangeClicked_OnlyOneAllowed_TooltipLT;

  Ref<TownNamer> m_townNameUIObj;       // the open one
  Ref<AvatarData> m_currentAvatarData;  // that was chosen last
};

}  // namespace qorv
