// Shows the local player's name and avatar in the options. The name can be changed once, the avatar any number of
// times.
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

  // --- Buttons ---
  void OnBrowseAvatarIconsButtonClicked();
  void OnChangeNameClicked();
  void OnDisabledChangeNameClicked();  // explains why the name cannot be changed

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

  // Set by the .tree file.
  int32_t m_townNameUITID = 0;
  Ref<Label> m_townNameDisplayText;
  Ref<PlayerAvatarView> m_AvatarView;
  Ref<SceneObject> m_loadingSpinner;
  Ref<Button> m_nameChangeButton;
  Ref<LocalizationText> m_singleNameChangePromptLT;
  Ref<LocalizationText> m_disabledNameChangeClicked_OnlyOneAllowed_TooltipLT;

  Ref<TownNamer> m_townNameUIObj;       // null if the name prompt is not open
  Ref<AvatarData> m_currentAvatarData;  // the avatar that was chosen last
};

}  // namespace qorv
