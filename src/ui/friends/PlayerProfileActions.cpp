// Part of PlayerProfileDetailsUI: the buttons.
#include "analytics/events/QorvAnalytics.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/text/MarkUp.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "services/chat/QorvChat.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/guild/GuildConfig.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using enum GuildMemberRole;

static Ref<LocalizationText> TextOf(const char* a_section, const char* a_key) {
  return New<LocalizationText>(a_section, a_key);
}

// --- Friendship, blocking and visits ---

void PlayerProfileDetailsUI::OnAddFriendClicked() {
  // SendFriendRequest would not call back.
  if (!QorvFriendManager::CanAddMoreFriends()) return OnDisabledAddFriendClicked();
  SetRequestInFlight(true);
  GetIAuthUser([this] {
    if (!m_IAuthUser) return SetRequestInFlight(false);
    const auto onDone = [this, isSame = IfSame(), user = m_IAuthUser](PlayerHandleResult a_result) {
      const bool isSent = a_result == PlayerHandleResult::Success;
      QorvPlatformMessageBox::QorvOK(
          isSent ? TextOf("Friends", "FriendRequestSent") : FriendRequestError(a_result), nullptr,
          isSent ? FriendsUI::Arguments(user->userName()) : FriendsUI::Arguments(user->userName(), a_result));
      if (!isSame()) return;
      SetRequestInFlight(false);
      if (!isSent) return;
      UIUtils::SetInteractive(m_AddFriendButton, false);
      del_OnFriendAdded.Raise(*user);
    };
    QorvFriendManager::Get().SendFriendRequest(m_IAuthUser.Get(), onDone);
  });
}
void PlayerProfileDetailsUI::OnDisabledAddFriendClicked() {
  if (!m_AddFriendButton) return;
  const char* why = !QorvFriendManager::IsFriendListLoaded() ? "NotLoaded"
                    : QorvFriendManager::CanAddMoreFriends() ? "AlreadySentRequest"
                                                             : "FriendsListFull";
  HUDFloatyTxt::EmitFloatyTextFromObject(TextOf("Friends", why), &m_AddFriendButton->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void PlayerProfileDetailsUI::OnBlockButtonClicked() {
  if (GetPlayerName().empty()) return;
  const auto onConfirmed = [this, isSame = IfSame()] {
    if (isSame()) ChangeBlock(true);
  };
  QorvPlatformMessageBox::GreenRed(nullptr, TextOf("Chat", "ConfirmBlockPlayer"), TextOf("Buttons", "Block"),
                                   TextOf("Buttons", "Cancel"), onConfirmed, nullptr, nullptr,
                                   FriendsUI::Arguments(GetPlayerName()));
}
void PlayerProfileDetailsUI::OnUnBlockButtonClicked() {
  if (GetPlayerName().empty()) return;
  const auto onConfirmed = [this, isSame = IfSame()] {
    if (isSame()) ChangeBlock(false);
  };
  QorvPlatformMessageBox::GreenRed(nullptr, TextOf("Friends", "ConfirmUnBlockPlayer"), TextOf("Buttons", "Unblock"),
                                   TextOf("Buttons", "Cancel"), onConfirmed, nullptr, nullptr,
                                   FriendsUI::Arguments(GetPlayerName()));
}
void PlayerProfileDetailsUI::ChangeBlock(bool a_isBlocked) {
  ShowProcessingScreen(true);
  GetIAuthUser([this, a_isBlocked] {
    LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
    if (!m_IAuthUser || !player) return ShowProcessingScreen(false);
    const auto onDone = [this, isSame = IfSame(), a_isBlocked, name = GetPlayerName()](PlayerHandleResult a_result) {
      if (isSame()) {
        ShowProcessingScreen(false);
        UpdateButtons();
      }
      const bool isDone = a_result == PlayerHandleResult::Success;
      const char* key = a_isBlocked ? (isDone ? "BlockSuccessfulMsg" : "BlockError")
                                    : (isDone ? "UnBlockSuccessfulMsg" : "UnBlockError");
      const Ref<LocalizationText> text = TextOf(a_isBlocked ? "Chat" : "Friends", key);
      if (isDone) {
        QorvPlatformMessageBox::QorvOK(text, nullptr, FriendsUI::Arguments(name));
      } else {
        QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), text, nullptr, nullptr,
                                       FriendsUI::Arguments(name));
      }
    };
    a_isBlocked ? player->BlockUser(m_IAuthUser.Get(), onDone) : player->Unblock(m_IAuthUser.Get(), onDone);
  });
}
void PlayerProfileDetailsUI::OnReportButtonClicked() {}

void PlayerProfileDetailsUI::OnVisitTownButtonClicked() {
  if (GetPlayerName().empty()) return;
  GetIAuthUser([this] {
    const GuildManager* guilds = GuildManager::Instance();
    WorldRegionTownNameHUDUI* bar = Screens::TopBar();
    if (!m_IAuthUser || !bar) return;
    const bool isOfGuild = m_memberInviteInfo || (m_guildInfo && guilds && !m_guildInfo->GuildID.empty() &&
                                                  m_guildInfo->GuildID == guilds->LocalPlayerGuildID());
    bar->VisitFriendTownClicked(m_IAuthUser.Get(), !m_openedFromFriendsPanel && isOfGuild);
    del_OnTownVisited.Raise();
  });
}
void PlayerProfileDetailsUI::OnRemoveCloseFriendClicked() {
  del_OnRemoveClicked.Raise();
}

// --- Requests to join the guild ---

static void RefreshHub() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  GuildChatView* hub = canvas ? canvas->Owner().GetInChildren<GuildChatView>() : nullptr;
  if (hub) hub->UpdateMembershipRequestsCount();
}
static void SendRoleChange(const GuildMemberInfo& a_member, GuildMemberRole a_role) {
  const GuildManager* guilds = GuildManager::Instance();
  if (guilds) QorvChat::SendMemberPromotedMessage(guilds->GuildMemberChatChannel(), a_member.PlayerHandle, a_role);
}
void PlayerProfileDetailsUI::CallOnMemberRoleChanged(GuildMemberInfo* a_memberInfo, bool a_sendChat,
                                                     GuildMemberRole a_newRole) {
  if (a_memberInfo && a_sendChat) SendRoleChange(*a_memberInfo, a_newRole);
  OnMemberRoleChanged.Raise(a_memberInfo);
}

void PlayerProfileDetailsUI::OnApproveGuildMembershipButtonClicked() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !m_memberInviteInfo) return;
  SetRequestInFlight(true);
  const auto end = [this, isSame = IfSame()](bool a_isDone) {
    if (!isSame()) return;
    SetRequestInFlight(false);
    CallOnMemberRoleChanged(m_memberInfo.Get(), a_isDone, MEMBER);
  };
  const auto onDone = [end] {
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    end(true);
    RefreshHub();
  };
  const auto onError = [end](const Ref<LocalizationText>& a_why) {
    QorvPlatformMessageBox::QorvOK(TextOf("GuildError", "ApproveMembershipErrorTitle"), a_why);
    end(false);
  };
  guilds->UpdateMembershipRequest(guilds->LocalPlayerGuildID(), m_memberInviteInfo->PlayerID,
                                  GuildMembershipAction::ACCEPT, MEMBER, onDone, onError);
}
void PlayerProfileDetailsUI::OnDenyGuildMembershipButtonClicked() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !m_memberInviteInfo) return;
  const auto onDone = [this, isSame = IfSame()] {
    if (isSame()) CallOnMemberRoleChanged(m_memberInfo.Get(), false, MEMBER);
    RefreshHub();
  };
  const auto onError = [](const Ref<LocalizationText>& a_why) {
    QorvPlatformMessageBox::QorvOK(TextOf("GuildError", "DenyMembershipErrorTitle"), a_why);
  };
  guilds->UpdateMembershipRequest(guilds->LocalPlayerGuildID(), m_memberInviteInfo->PlayerID,
                                  GuildMembershipAction::REJECT, MEMBER, onDone, onError);
}

// --- Guild members ---

void PlayerProfileDetailsUI::OnRevokeGuildMembershipButtonClicked() {
  constexpr int32_t c_removed = 1;
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds || !m_guildInfo || !m_memberInfo) return;
  SetRequestInFlight(true);
  const std::string id = m_memberInfo->PlayerID;
  QorvAnalytics::LeaveGuild(m_guildInfo->GuildID, id, c_removed);
  const auto onDone = [this, isSame = IfSame(), id] {
    if (!isSame()) return;
    SetRequestInFlight(false);
    m_localPlayerRole = MEMBER;  // hides the buttons for managing him
    UpdateButtons();
    del_OnMemberRemoved.Raise(id);
  };
  const auto onError = [this, isSame = IfSame()](const Ref<LocalizationText>& a_why) {
    if (isSame()) SetRequestInFlight(false);
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    QorvPlatformMessageBox::QorvOK(a_why);
  };
  guilds->RemoveGuildMember(m_guildInfo->GuildID, id, onDone, onError, false, false);
}

void PlayerProfileDetailsUI::OnPromoteGuildRoleButtonClicked() {
  if (!m_memberInfo) return;
  if (m_memberInfo->Role == MEMBER) return SetRole(OFFICER);
  if (m_memberInfo->Role != OFFICER) return;
  const auto onConfirmed = [this, isSame = IfSame()] {
    if (isSame()) SetRole(MASTER);
  };
  QorvPlatformMessageBox::ConfirmCancel(nullptr, TextOf("Guild", "ConfirmPromoteToMaster"), onConfirmed, nullptr,
                                        FriendsUI::Arguments(m_memberInfo->PlayerHandle));
}
void PlayerProfileDetailsUI::OnDemoteGuildRoleButtonClicked() {
  if (m_memberInfo && m_memberInfo->Role == OFFICER) SetRole(MEMBER);
}
void PlayerProfileDetailsUI::SetRole(GuildMemberRole a_role) {
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds || !m_guildInfo || !m_memberInfo) return;
  ShowProcessingScreen(true);
  const auto onDone = [this, isSame = IfSame(), member = m_memberInfo, a_role] {
    member->Role = a_role;
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    if (a_role != MASTER) SendRoleChange(*member, a_role);
    if (!isSame()) return;
    if (a_role == MASTER) m_localPlayerRole = OFFICER;  // a guild has one master
    ShowProcessingScreen(false);
    UpdateRoleText();
    UpdateButtons();
    a_role == MASTER ? del_OnMasterRoleReleased.Raise() : OnMemberRoleChanged.Raise(member.Get());
  };
  const char* title = a_role == MEMBER ? "DemoteMemberErrorTitle" : "PromoteMemberErrorTitle";
  const auto onError = [this, isSame = IfSame(), title](const Ref<LocalizationText>& a_why) {
    if (isSame()) ShowProcessingScreen(false);
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    QorvPlatformMessageBox::QorvOK(TextOf("GuildError", title), a_why);
  };
  guilds->SetGuildMemberRole(m_guildInfo->GuildID, m_memberInfo->PlayerID, a_role, onDone, onError);
}

// --- Replacing an inactive guild master ---

void PlayerProfileDetailsUI::OnReplaceClicked() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds) return;
  const ResourceData cost = guilds->GetGuildConfig().UsurpGuildMasterResourceCost();
  const auto usurp = [this, isSame = IfSame()](int32_t a_primary, int32_t a_secondary) {
    if (isSame()) UsurpGuildMaster(a_primary, a_secondary);
  };
  const auto onConfirmed = [cost, usurp] {
    RMTPurchasePrompt::QueryPurchasePayThrough(
        cost.ResourceType(), cost.Amount(), true, "ReplaceGuildMaster",
        [usurp](PayThroughTemplate&, int32_t a_primary, int32_t a_secondary) { usurp(a_primary, a_secondary); },
        [usurp](Enums::RTYPE, int32_t a_amount) { usurp(a_amount, 0); }, nullptr);
  };
  QorvPlatformMessageBox* box =
      QorvPlatformMessageBox::GreenRed(nullptr, TextOf("Guild", "ReplaceInactiveGuildMasterMessage"),
                                       TextOf("Buttons", "Replace"), TextOf("Buttons", "Cancel"), onConfirmed);
  if (box) box->SetGreenButtonCurrency(cost);
}
void PlayerProfileDetailsUI::UsurpGuildMaster(int32_t a_primaryAmount, int32_t a_secondaryAmount) {
  const GuildManager* guilds = GuildManager::Instance();
  if (!guilds) return;
  SetRequestInFlight(true);
  const auto onDone = [this, isSame = IfSame()] {
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    if (!isSame()) return;
    if (m_memberInfo) m_memberInfo->Role = MEMBER;
    m_localPlayerRole = MASTER;
    SetRequestInFlight(false);
    UpdateRoleText();
    UpdateButtons();
    CallOnMemberRoleChanged(nullptr, false, MEMBER);
  };
  const auto onError = [this, isSame = IfSame()](const Ref<LocalizationText>& a_why) {
    if (isSame()) SetRequestInFlight(false);
    if (QorvGuildManager* manager = QorvGuildManager::Instance()) manager->ForceGuildInfoUpdate();
    QorvPlatformMessageBox::QorvOK(TextOf("GuildError", "UsurpGuildMasterErrorTitle"), a_why);
  };
  ServerActionManager::Get().EnqueueVTSRequest(New<UsurpGuildMasterQueuedRequest>(
      guilds->LocalPlayerGuildID(), a_primaryAmount, a_secondaryAmount, onDone, onError));
}

}  // namespace qorv
