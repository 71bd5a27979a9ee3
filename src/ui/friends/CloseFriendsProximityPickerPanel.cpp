#include "ui/friends/CloseFriendsProximityPickerPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/CloseFriendsUI.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsProximityPanel) {
  QORV_FIELDS(m_canvasGroup, m_playerNameText, m_playerIcon, m_inviteButton, m_inviteButtonText, m_searchingTextGO);
  QORV_METHODS(OnInviteClicked);
}
QORV_DESCRIBE(CloseFriendsProximityPickerPanel) {
  QORV_FIELDS(m_parentUI, m_closeFriendsProximityPanelTID, m_closeFriendsProximityPanelParent, m_spinner);
  QORV_METHODS(OnCloseButtonClicked);
}

// --- CloseFriendsProximityPanel ---

CloseFriendsProximityPanel::CloseFriendsProximityPanel()
    : m_inviteLT(New<LocalizationText>("Buttons", "Invite")), m_busyLT(New<LocalizationText>("Buttons", "Busy")) {}
CloseFriendsProximityPanel::~CloseFriendsProximityPanel() = default;

void CloseFriendsProximityPanel::UpdateView(const InterfaceRef<IPlatformUserProfile>& a_user) {
  m_user = a_user;
  m_guildUser = nullptr;
  ShowName(a_user->userName());
  LoadPicture();
  SetNormal();
}
void CloseFriendsProximityPanel::UpdateView(const Ref<QorvGuildMemberInfo>& a_member) {
  m_guildUser = a_member;
  m_user = nullptr;
  ShowName(a_member->PlayerHandle);
  const auto onFound = [self = Ref(this), a_member](const PlatformUsers& a_users) {
    if (!self || self->m_guildUser != a_member || a_users.empty()) return;
    self->m_user = a_users.front();
    self->LoadPicture();
  };
  if (QorvUserManager* users = QorvUserManager::Instance()) users->FindUserByName(a_member->PlayerHandle, onFound);
  SetNormal();
}

void CloseFriendsProximityPanel::ShowName(const std::string& a_name) {
  if (m_playerNameText) m_playerNameText->SetText(EscapeTags(a_name));
  UIUtils::SetActive(m_playerIcon, false);
}
void CloseFriendsProximityPanel::LoadPicture() {
  const auto show = [self = Ref(this), user = m_user](const Ref<Texture>& a_picture) {
    if (!self || self->m_user != user || !self->m_playerIcon || !a_picture) return;
    self->m_playerIcon->SetSprite(SpriteHelpers::CreateSprite(a_picture));
    UIUtils::SetActive(self->m_playerIcon, true);
  };
  if (const Ref<Texture> picture = m_user->image()) return show(picture);
  auto* user = As<IAuthUser>(m_user.Holder());
  if (user && QorvUserManager::HasInstance()) QorvUserManager::Instance()->LoadImage(*user, show);
}

void CloseFriendsProximityPanel::SetState(const Ref<LocalizationText>& a_caption, bool a_isUsable, float a_opacity,
                                          bool a_isSearching) {
  UIUtils::SetText(m_inviteButtonText, a_caption);
  UIUtils::SetInteractive(m_inviteButton, a_isUsable);
  if (m_canvasGroup) m_canvasGroup->SetOpacity(a_opacity);
  UIUtils::SetActive(m_searchingTextGO, a_isSearching);
}
void CloseFriendsProximityPanel::SetNormal() {
  SetState(m_inviteLT, true, 1, false);
}
void CloseFriendsProximityPanel::SetBusy() {
  SetState(m_busyLT, false, 0.5f, false);
}
void CloseFriendsProximityPanel::SetSearching() {
  SetState(LocSettings::Current().Nothing(), false, 1, true);
}
void CloseFriendsProximityPanel::OnInviteClicked() {
  if (m_picker) m_picker->InviteViaProximity(this);
}

// --- CloseFriendsProximityPickerPanel ---

CloseFriendsProximityPickerPanel::CloseFriendsProximityPickerPanel() = default;
CloseFriendsProximityPickerPanel::~CloseFriendsProximityPickerPanel() = default;

void CloseFriendsProximityPickerPanel::OnStarted() {
  UIUtils::SetActive(m_spinner, false);
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!m_friendsLoaded && player) {
    player->LoadUsersByRelationship(LocalPlayerHandle::Relationship::Friend,
                                    [self = Ref(this)](const PlatformUsers& a_friends) {
                                      if (self) self->OnFriendsLoaded(a_friends);
                                    });
  }
  UpdateList();
}
void CloseFriendsProximityPickerPanel::OnCreated() {
  QorvGuildManager::OnPlayerGuildMembersUpdated.AddWhileRunning(this, &CloseFriendsProximityPickerPanel::UpdateList);
}

void CloseFriendsProximityPickerPanel::UpdateView(std::vector<Ref<SlotDisplayData>> a_slots, int32_t a_slotIndex) {
  m_closeFriendsSlots = std::move(a_slots);
  m_hasSlots = true;
  m_slotNum = a_slotIndex;
  UIUtils::SetActive(m_spinner, true);
  UpdateList();
}
void CloseFriendsProximityPickerPanel::OnFriendsLoaded(const PlatformUsers& a_friends) {
  m_friends = a_friends;
  m_friendsLoaded = true;
  UpdateList();
}

bool CloseFriendsProximityPickerPanel::IsCloseFriend(const std::string& a_id) const {
  return std::ranges::any_of(m_closeFriendsSlots,
                             [&](const auto& a_slot) { return a_slot->m_user && a_slot->m_user->id() == a_id; });
}

// Lists a friend who is also a guild member only once, as a guild member.
void CloseFriendsProximityPickerPanel::UpdateList() {
  UIUtils::SetActive(m_spinner, false);
  if (!m_hasSlots || !m_friendsLoaded) return;
  QorvGuildManager::Members mates;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (const auto* members = guilds ? guilds->PlayerGuildMembers() : nullptr) mates = *members;
  PlatformUsers friends = m_friends;
  std::erase_if(friends, [&](const InterfaceRef<IPlatformUserProfile>& a_friend) {
    const auto isHe = [&](const auto& a_mate) { return a_mate->PlayerID == a_friend->id(); };
    return IsCloseFriend(a_friend->id()) || std::ranges::any_of(mates, isHe);
  });
  std::erase_if(mates, [&](const auto& a_mate) {
    return a_mate->PlayerID == QorvUserManager::LocalPlayerHandleID() || IsCloseFriend(a_mate->PlayerID);
  });

  const size_t count = friends.size() + mates.size();
  AssetCacher& assets = AssetCacher::Get();
  while (m_closeFriendsProximityPanelParent && m_proximityPanels.size() < count) {
    auto* panel = assets.InstantiateComponent<CloseFriendsProximityPanel>(m_closeFriendsProximityPanelTID,
                                                                          m_closeFriendsProximityPanelParent.Get());
    if (!panel) return;
    panel->Init(this);
    m_proximityPanels.push_back(panel);
  }
  for (size_t i = 0; i < m_proximityPanels.size(); ++i) {
    UIUtils::SetActive(m_proximityPanels[i], i < count);
    if (i < friends.size()) {
      m_proximityPanels[i]->UpdateView(friends[i]);
    } else if (i < count) {
      m_proximityPanels[i]->UpdateView(mates[i - friends.size()]);
    }
  }
}

// --- Invitations ---

void CloseFriendsProximityPickerPanel::InviteViaProximity(CloseFriendsProximityPanel* a_panel) {
  m_searching = true;
  for (const auto& panel : m_proximityPanels) panel == a_panel ? panel->SetSearching() : panel->SetBusy();
}
void CloseFriendsProximityPickerPanel::OnRequestFailed() {
  m_searching = false;
  for (const auto& panel : m_proximityPanels) panel->SetNormal();
}
void CloseFriendsProximityPickerPanel::OnRequestAccepted() {
  m_searching = false;
  if (m_parentUI) m_parentUI->UpdateView();
  OnCloseButtonClicked();
}
void CloseFriendsProximityPickerPanel::OnCloseButtonClicked() {
  if (!m_searching) return Owner().SetActive(false);
  QorvPlatformMessageBox::QorvYesNo(nullptr, LocSettings::Current().CloseFriendAbandonInvite(), [self = Ref(this)] {
    if (!self) return;
    self->m_searching = false;
    self->Owner().SetActive(false);
  });
}

}  // namespace qorv
