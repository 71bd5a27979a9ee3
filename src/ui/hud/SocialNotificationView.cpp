#include "ui/hud/SocialNotificationView.h"

#include <algorithm>

#include "client/start/QorvSimClient.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "services/chat/GuildChatNotificationPoller.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/mailbox/MailboxPanel.h"

namespace qorv {

QORV_DESCRIBE(SocialNotificationView) {
  type.Namespace("QorvSim.Client.UI");
  QORV_FIELDS(m_BG, m_numText, m_numTextOutline, numTextOutlineNormal, numTextOutlineGuildMsgs);
}

namespace {

constexpr int32_t c_guildTutorial = 301;

bool CouldJoinGuild() {
  const PlayerData* player = PlayerData::Current();
  const QorvSimClient* client = QorvSimClient::Instance();
  if (!player || !client || !client->GuildConfig || !TutorialManager::HasInstance()) return false;
  return player->Town->XP->Level() >= client->GuildConfig->JoinGuildMinPlayerLevel() &&
         !TutorialManager::Instance()->IsTutorialComplete(c_guildTutorial);
}

}  // namespace

SocialNotificationView::SocialNotificationView() = default;
SocialNotificationView::~SocialNotificationView() = default;

void SocialNotificationView::OnCreated() {
  GuildChatView::OnOpened.Add(this, &SocialNotificationView::ScreenOpened);
}

void SocialNotificationView::Show(bool a_shown, Look a_look, int32_t a_count) {
  UIUtils::SetActive(Ref<Component>(this), a_shown);
  if (m_numText) m_numText->SetText(a_count <= 0 ? "" : a_count >= 100 ? "99+" : std::to_string(a_count));
  if (!a_shown) return;
  if (m_BG) m_BG->SetCurrentIndex(a_look);
  if (m_numTextOutline && a_count > 0) {
    m_numTextOutline->SetColor(a_look == GuildMessages ? numTextOutlineGuildMsgs : numTextOutlineNormal);
  }
}

void SocialNotificationView::CheckForNotifications() {
  const QorvGuildManager* guild = QorvGuildManager::Instance();
  const PlayerGuildData* own = guild ? guild->PlayerGuildData() : nullptr;
  if (MailboxPanel::HasActions() || (own && own->HasSafeToOpen())) {
    Show(true);
    return;
  }
  if (!guild || !guild->LocalPlayerIsGuildMember() || GuildChatView::Instance()) {
    Show(CouldJoinGuild() || FriendsUI::HasActions());
    return;
  }
  using Poller = GuildChatNotificationPoller;
  const Poller* chat = Poller::HasInstance() ? Poller::Instance() : nullptr;
  if (GuildChatView::CanRequestTokens()) {
    Show(true);
  } else if (chat && chat->HasUnviewedTokenRequests()) {
    Show(true, TokenRequests, chat->NumUnviewedTokenRequests);
  } else if (chat && chat->HasUnreadGuildChatMessages()) {
    Show(true, GuildMessages, chat->NumUnreadMessages);
  } else {
    Show(false);
  }
}

}  // namespace qorv
