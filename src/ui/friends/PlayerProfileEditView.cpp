#include "ui/friends/PlayerProfileEditView.h"

#include "assets/AssetFactory.h"
#include "client/start/GameOptionsManager.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/AvatarData.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/friends/PlayerAvatarSelectionView.h"
#include "ui/friends/PlayerAvatarView.h"
#include "ui/friends/TownNamer.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileEditView) {
  QORV_FIELDS(m_townNameUITID, m_townNameDisplayText, m_AvatarView, m_loadingSpinner, m_nameChangeButton,
              m_singleNameChangePromptLT, m_disabledNameChangeClicked_OnlyOneAllowed_TooltipLT);
  QORV_METHODS(OnBrowseAvatarIconsButtonClicked, OnChangeNameClicked, OnDisabledChangeNameClicked);
}

PlayerProfileEditView::PlayerProfileEditView() = default;
PlayerProfileEditView::~PlayerProfileEditView() = default;

void PlayerProfileEditView::OnStarted() {
  PlayerAvatarSelectionView::OnPlayerAvatarSelected.Add(this, &PlayerProfileEditView::OnNewAvatarSelected);
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &PlayerProfileEditView::OnPlayerReloaded);
  }
  ShowPlayer();
}
void PlayerProfileEditView::OnDestroyed() {
  CloseTownNamer();
}

void PlayerProfileEditView::ShowPlayer() {
  const GameOptionsManager* options = GameOptionsManager::Instance();
  const std::string name = options ? options->TownName() : "";
  const std::string shown = name.empty() ? New<LocalizationText>("HUD", "DefaultTownName")->ToString() : name;
  if (m_townNameDisplayText) m_townNameDisplayText->SetText(EscapeTags(shown));
  // A tutorial asks for the first name. Choosing it here would use up the only change of name.
  UIUtils::SetActive(m_nameChangeButton, !name.empty() || TutorialManager::IsTrained());
  UIUtils::SetInteractive(m_nameChangeButton, options && options->HasNameChangeLeft());
  UIUtils::SetActive(m_loadingSpinner, false);
  ShowOwnPicture();
}
// The same page contains the account buttons, so another town may have been loaded.
void PlayerProfileEditView::OnPlayerReloaded() {
  ShowPlayer();
  QorvUserManager::Get().LoadLocalPlayerAvatar([self = Ref(this)](const Ref<Texture>& /*a_picture*/) {
    if (self) self->ShowOwnPicture();
  });
}

// --- Avatar ---

void PlayerProfileEditView::ShowOwnPicture() {
  if (!m_AvatarView) return;
  const Ref<Sprite> own = QorvUserManager::LocalPlayerAvatarSprite();
  m_AvatarView->SetAvatarImage(own ? own->Picture() : QorvUserManager::Get().DefaultProfileIcon());
}
void PlayerProfileEditView::OnBrowseAvatarIconsButtonClicked() {
  UIUtils::SetActive(m_AvatarView, true);
}
void PlayerProfileEditView::OnNewAvatarSelected(AvatarData* a_avatar) {
  if (m_currentAvatarData) m_currentAvatarData->OnImageLoaded.Remove(this, &PlayerProfileEditView::OnAvatarLoaded);
  m_currentAvatarData = a_avatar;
  const auto showOwn = [self = Ref(this), avatar = m_currentAvatarData] {
    if (!self || self->m_currentAvatarData != avatar) return;
    self->OnAvatarLoaded();
    self->ShowOwnPicture();
  };
  const auto onDone = [showOwn](PlayerHandleResult a_result) {
    if (a_result != PlayerHandleResult::Success) showOwn();
  };
  // Also called if the picture could not be loaded, unlike AvatarData::OnImageLoaded.
  const auto onOwnLoaded = [showOwn](const Ref<Texture>& /*a_picture*/) { showOwn(); };
  if (a_avatar->Loaded()) {
    OnAvatarLoaded();
  } else {
    if (m_AvatarView) m_AvatarView->ShowAvatarImage(false);
    UIUtils::SetActive(m_loadingSpinner, true);
    a_avatar->OnImageLoaded.Add(this, &PlayerProfileEditView::OnAvatarLoaded);
  }
  QorvUserManager::Get().UpdateLocalPlayerHandle("", a_avatar->Key(), onDone, onOwnLoaded, showOwn);
}
void PlayerProfileEditView::OnAvatarLoaded() {
  UIUtils::SetActive(m_loadingSpinner, false);
  m_currentAvatarData->OnImageLoaded.Remove(this, &PlayerProfileEditView::OnAvatarLoaded);
  if (m_AvatarView) m_AvatarView->SetAvatarImage(m_currentAvatarData->CachedTexture());
}

// --- Name ---

void PlayerProfileEditView::OnChangeNameClicked() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (m_townNameUIObj || !canvas || !AssetFactory::Get().IsAssetAvailable(m_townNameUITID)) return;
  m_townNameUIObj = canvas->LoadAndInstantiateTID<TownNamer>(m_townNameUITID);
  if (!m_townNameUIObj) return;
  m_townNameUIObj->OnPlayerAvatarUpdated = [self = Ref(this)](const Ref<Texture>& a_picture) {
    if (self && self->m_AvatarView) self->m_AvatarView->SetAvatarImage(a_picture);
  };
  m_townNameUIObj->SetHeading(m_singleNameChangePromptLT);
  m_townNameUIObj->SetAcceptButtonText(New<LocalizationText>("Global", "CONFIRM"));
  const GameOptionsManager* options = GameOptionsManager::Instance();
  m_townNameUIObj->DisplayTownNamePrompt(options ? options->TownName() : "");
  m_townNameUIObj->AddOnCloseButtonClicked(this, [this] { CloseTownNamer(); });
  TownNamer::NameCreated.Add(this, &PlayerProfileEditView::OnNameChangeSuccess);
}
void PlayerProfileEditView::CloseTownNamer() {
  TownNamer::NameCreated.Remove(this, &PlayerProfileEditView::OnNameChangeSuccess);
  if (const Ref<TownNamer> open = std::exchange(m_townNameUIObj, nullptr)) open->CloseUI(true);
}
void PlayerProfileEditView::OnNameChangeSuccess(const std::string& a_newName) {
  const std::string name = a_newName;  // copied, because a_newName may belong to the prompt that is closed here
  CloseTownNamer();
  if (m_townNameDisplayText) m_townNameDisplayText->SetText(EscapeTags(name));
  if (PlayerData* player = PlayerData::Current()) {
    player->Town->TownName = name;
    player->Info->HasRenamedTown = true;
  }
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->RefreshPlayerTownNameDisplay();
  const auto action = New<CommitTownNameAction>();
  action->m_name = name;
  action->m_initialNaming = false;
  ServerActionManager::SendAction(action);
  UIUtils::SetInteractive(m_nameChangeButton, false);
}
void PlayerProfileEditView::OnDisabledChangeNameClicked() {
  HUDFloatyTxt::EmitFloatyTextFromObject(m_disabledNameChangeClicked_OnlyOneAllowed_TooltipLT,
                                         &m_nameChangeButton->Owner(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

}  // namespace qorv
