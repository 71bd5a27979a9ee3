#include "ui/chat/ChatMessageEntry.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "services/chat/QorvChat.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/ClientUser.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/army/TokenView.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/widgets/TooltipEmitter.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TokenRequestState) {
  QORV_MEMBERS(TokenRequestState, Pending, Active, Expired, Invalid);
}
QORV_DESCRIBE(ChatMessageEntry) {
  QORV_FIELDS(m_messageBodyText, m_notificationMessageBodyText, m_messageSenderNameText, m_notificationBGImage,
              m_layoutElement, m_otherPlayerObject, m_localPlayerObject, m_notificationObject, m_bulletinObject,
              m_bulletinText, m_localPlayerDonationBGGO, m_otherPlayerDonationBGGO, m_donationInfoGO,
              m_donationUnitTokenPortrait, m_donationUnitTokenRarityBG, m_donationProgressBarFill,
              m_donationProgressText, m_donationYouHaveTokenText, m_donationMemberInfoButton,
              m_donatationGiveTokensButton, m_donatationNoTokensTooltipEmitter, m_donationTooNewTooltipEmitter,
              m_donationDailyLimitEmitter, m_donatationGiveTokensGO, m_donationRequestFulfilledImage,
              m_tokenActionWaitTimeText, m_loadingObject, m_tokenView, YouLT, RequestingTokensLT, m_bubbleRow,
              m_donationSenderNameText, m_donationBodyText, m_otherPlayerFace, m_localPlayerFace, m_otherPlayerPortrait,
              m_localPlayerPortrait);
  QORV_METHODS(OnDonateClicked, OnMemberInfoButtonClicked);
}

LogSubSystem& ChatMessageEntry::SubSys = LogSubSystem::Create("ChatMessageView", LogLevel::All);
Event<ChatMessageEntry&, TokenRequest&, QorvGuildMemberInfo&> ChatMessageEntry::OnTokenRequestUpdated;
Event<ChatMessageEntry&> ChatMessageEntry::OnDeleteMessage;

ChatMessageEntry::ChatMessageEntry()
    : YouLT(New<LocalizationText>("Chat", "You")),
      RequestingTokensLT(New<LocalizationText>("Chat", "RequestingTokens")) {}
ChatMessageEntry::~ChatMessageEntry() = default;

void ChatMessageEntry::OnCreated() {
  GuildManager::OnGuildMembersUpdated.Add(this, &ChatMessageEntry::OnGuildUpdated);
}
TokenRequest* ChatMessageEntry::TokenRequest() const {
  return m_tokenRequest.Get();
}
QorvGuildMemberInfo* ChatMessageEntry::MemberInfo() const {
  return m_memberInfo.Get();
}

static bool IsTokenRequest(const Chat::Message& a_msg) {
  return a_msg.FromSystem && a_msg.Text.starts_with('$');
}
static void ShowParent(const Ref<Picture>& a_picture, bool a_shown) {
  if (a_picture && a_picture->Owner().Parent()) UIUtils::SetActive(a_picture->Owner().Parent(), a_shown);
}

// --- Messages ---

void ChatMessageEntry::UpdateView(Ref<Chat::Message> a_data, bool a_isBulletin, bool a_isFakeRequest) {
  m_chatMessage = std::move(a_data);
  m_isFakeTokenRequest = a_isFakeRequest;
  Init(a_isBulletin);
}

bool ChatMessageEntry::IsOwnMessage() const {
  return m_chatMessage && !m_chatMessage->FromSystem && !m_chatMessage->AuthorID.empty() &&
         m_chatMessage->AuthorID == QorvUserManager::LocalPlayerHandleID();
}

void ChatMessageEntry::Init(bool a_isBulletin) {
  if (!m_chatMessage) return;
  if (IsTokenRequest(*m_chatMessage)) {
    m_isTokenRequest = true;
    ShowDonateDefaultView();
    OnGuildUpdated();
    return;
  }
  m_isTokenRequest = false;
  m_tokenRequest = nullptr;
  m_memberInfo = nullptr;
  const Chat::Message& message = *m_chatMessage;
  const bool isOwn = IsOwnMessage();
  std::string name;
  if (isOwn) {
    name = YouLT->Text();
  } else if (!message.FromSystem && message.Author) {
    name = RemoveTags(message.Author->userName());
  }
  ShowSender(name, isOwn);
  const std::string text = RemoveTags(message.Text);
  if (message.FromSystem) {
    const Color color = GetColorForMessage();
    const auto byte = [](float a_share) {
      return static_cast<int>(std::lround(std::clamp(a_share, 0.0f, 1.0f) * 255));
    };
    UIUtils::SetPlainText(
        m_notificationMessageBodyText,
        fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>", byte(color.r), byte(color.g), byte(color.b), text));
  } else {
    UIUtils::SetPlainText(m_messageBodyText, text);
  }
  RefreshMessage(a_isBulletin);
  if (!message.FromSystem) ShowFace(isOwn);
}

void ChatMessageEntry::ShowSender(const std::string& a_name, bool a_isOwn) {
  for (const Ref<Label>& label : {m_messageSenderNameText, m_donationSenderNameText}) {
    if (!label) continue;
    label->SetText(a_name);
    label->SetAlignment(a_isOwn ? Align::LowerRight : Align::LowerLeft);
  }
  if (m_bubbleRow) m_bubbleRow->SetAlignment(a_isOwn ? Align::UpperRight : Align::UpperLeft);
}

// Shows the author's avatar on a background colour that depends on the author's id.
void ChatMessageEntry::ShowFace(bool a_isOwn) {
  static constexpr std::array<Color, 6> c_grounds = {
      Color{0.561f, 0.765f, 0.918f, 1}, Color{0.710f, 0.549f, 0.941f, 1}, Color{0.498f, 0.816f, 0.541f, 1},
      Color{1.000f, 0.824f, 0.478f, 1}, Color{0.949f, 0.627f, 0.549f, 1}, Color{0.847f, 0.784f, 0.678f, 1}};
  const Ref<Picture>& ground = a_isOwn ? m_localPlayerFace : m_otherPlayerFace;
  const uint32_t id = HashAlgorithms::DJBHash(m_chatMessage->AuthorID);
  if (ground) ground->SetColor(c_grounds[id / 7 % c_grounds.size()]);

  const Ref<Picture>& portrait = a_isOwn ? m_localPlayerPortrait : m_otherPlayerPortrait;
  if (!portrait) return;
  if (!m_noPortrait) m_noPortrait = portrait->GetSprite();
  portrait->SetSprite(m_noPortrait);
  const ClientSocial* social = ClientSocial::Active();
  Ref<ClientUser> user = social ? social->TryGetUser(m_chatMessage->AuthorID) : nullptr;
  // A new login discards the known users, but not the messages.
  if (!user && m_chatMessage->Author) user = New<ClientUser>(m_chatMessage->Author);
  if (!user) return;
  // The entry may show another message by then.
  QorvUserManager::Get().LoadImage(*user,
                                   [self = Ref(this), portrait, message = m_chatMessage](const Ref<Texture>& a_image) {
                                     if (a_image && self && self->m_chatMessage == message)
                                       portrait->SetSprite(SpriteHelpers::CreateSprite(a_image));
                                   });
}

Color ChatMessageEntry::GetColorForMessage() const {
  if (!m_chatMessage || !m_chatMessage->FromSystem) return {0, 0, 0, 0};
  const auto* event = As<QorvChat::GameEventMessage>(m_chatMessage.Get());
  if (event && event->EventType == QorvChat::GameEventType::GainedToken) return event->ColorOverride;
  const bool isLoss = ToLower(m_chatMessage->Text).find("removed") != std::string::npos;
  const QorvUISettings& settings = GameSettings::Screens();
  return isLoss ? settings.NegativeMessageColor() : settings.GeneralMessageColor();
}

void ChatMessageEntry::RefreshMessage(bool a_isBulletin) {
  if (!m_chatMessage) return;
  const bool isSystem = m_chatMessage->FromSystem;
  const bool isOwn = IsOwnMessage();
  UIUtils::SetActive(m_otherPlayerObject, !isSystem && !isOwn);
  UIUtils::SetActive(m_localPlayerObject, isOwn);
  UIUtils::SetActive(m_notificationObject, isSystem && !a_isBulletin);
  UIUtils::SetActive(m_otherPlayerDonationBGGO, false);
  UIUtils::SetActive(m_localPlayerDonationBGGO, false);
  UIUtils::SetActive(m_donationInfoGO, false);
  UIUtils::SetActive(m_messageBodyText, !isSystem);
  UIUtils::SetActive(m_messageSenderNameText, !isSystem);
  UIUtils::SetActive(m_bulletinObject, a_isBulletin);
  UIUtils::SetPlainText(m_bulletinText, RemoveTags(m_chatMessage->Text));
}

void ChatMessageEntry::UpdateLayoutBasedOnMessage(const Chat::Message* a_msg) {
  if (!a_msg || !m_layoutElement) return;
  const bool isWide = m_layoutElement->PreferredWidth() > 1000 && Display::Width() > Display::Height();
  float height = isWide ? 83 : 100;
  if (a_msg->FromSystem) height = IsTokenRequest(*a_msg) ? 150 : 40;
  m_layoutElement->SetMinimumHeight(height);
  m_layoutElement->SetPreferredHeight(height);
}

void ChatMessageEntry::Clear() {
  m_chatMessage = nullptr;
  m_tokenRequest = nullptr;
  m_memberInfo = nullptr;
  m_isTokenRequest = m_isFakeTokenRequest = false;
  del_ShowDetails.Clear();
  del_ShowUserDetails.Clear();
  del_OnDonateClicked.Clear();
}

// --- Token requests ---

static TokenRequest* FindRequest(const QorvGuildInfo& a_guild, const Chat::Message& a_msg) {
  const std::string id = QorvGuildManager::GetTokenRequestIDFromMessage(a_msg);
  for (const Ref<TokenRequest>& request : a_guild.ActiveTokenRequests()) {
    if (request && request->m_id.ToString() == id) return request.Get();
  }
  return nullptr;
}

TokenRequestState ChatMessageEntry::GetTokenRequestState(const Chat::Message& a_msg) {
  if (!IsTokenRequest(a_msg)) return TokenRequestState::Invalid;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const QorvGuildInfo* guild = guilds ? guilds->LocalGuildInfo() : nullptr;
  const qorv::TokenRequest* request = guild ? FindRequest(*guild, a_msg) : nullptr;
  if (!request) return TokenRequestState::Pending;
  return request->m_expireTime.AsDateTime() <= TimeUtility::Server() ? TokenRequestState::Expired
                                                                     : TokenRequestState::Active;
}

void ChatMessageEntry::OnGuildUpdated() {
  if (!m_isTokenRequest || m_isFakeTokenRequest || !m_chatMessage || m_chatMessage->Text.empty()) return;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const QorvGuildInfo* guild = guilds ? guilds->LocalGuildInfo() : nullptr;
  if (!guild) return;
  // Keeps this entry alive, because a listener may return it to the pool.
  const Ref<ChatMessageEntry> self = this;
  if (const Ref<qorv::TokenRequest> request = FindRequest(*guild, *m_chatMessage)) {
    const GuildManager::Members* members = guilds->PlayerGuildMembers();
    if (!request->m_data || !OnTokenRequestUpdated.Has() || !members || members->empty()) return;
    const auto found = std::ranges::find_if(*members, [&](const Ref<QorvGuildMemberInfo>& a_member) {
      return a_member && a_member->PlayerID == request->m_data->PlayerID();
    });
    if (found != members->end()) {
      const Ref<QorvGuildMemberInfo> member = *found;
      return OnTokenRequestUpdated.Raise(*this, *request, *member);
    }
  }
  OnDeleteMessage.Raise(*this);
}

void ChatMessageEntry::ShowDonateDefaultView() {
  const bool wasOther = m_otherPlayerDonationBGGO && m_otherPlayerDonationBGGO->Active();
  const bool wasOwn = m_localPlayerDonationBGGO && m_localPlayerDonationBGGO->Active();
  UIUtils::SetActive(m_otherPlayerObject, false);
  UIUtils::SetActive(m_localPlayerObject, false);
  UIUtils::SetActive(m_notificationObject, false);
  UIUtils::SetActive(m_otherPlayerDonationBGGO, wasOther || !wasOwn);
  UIUtils::SetActive(m_localPlayerDonationBGGO, !m_otherPlayerDonationBGGO);
  UIUtils::SetActive(m_donationInfoGO, true);
  UIUtils::SetActive(m_messageBodyText, false);
  UIUtils::SetActive(m_messageSenderNameText, false);
  UIUtils::SetActive(m_donationBodyText, false);
  UIUtils::SetActive(m_donationSenderNameText, false);
  UIUtils::SetActive(m_donatationGiveTokensGO, false);
  UIUtils::SetActive(m_donationRequestFulfilledImage, false);
  ShowParent(m_donationProgressBarFill, false);
  ShowParent(m_donationUnitTokenPortrait, false);
  UIUtils::SetActive(m_donationMemberInfoButton, false);
  UIUtils::SetActive(m_bulletinObject, false);
  UIUtils::SetActive(m_loadingObject, true);
}

void ChatMessageEntry::RequestTokenDonateUpdate(qorv::TokenRequest& a_tokenRequest, QorvGuildMemberInfo& a_member) {
  OnTokenRequestUpdated.Raise(*this, a_tokenRequest, a_member);
}

void ChatMessageEntry::UpdateTokenRequest(Ref<TokenRequestData> a_data) {
  const Ref<qorv::TokenRequest> request = m_tokenRequest;
  const Ref<QorvGuildMemberInfo> member = m_memberInfo;
  if (!request || !member) return;
  request->m_data = std::move(a_data);
  RequestTokenDonateUpdate(*request, *member);
}

void ChatMessageEntry::UpdateTokenRequestView(Ref<qorv::TokenRequest> a_tokenReq, Ref<QorvGuildMemberInfo> a_member) {
  m_tokenRequest = std::move(a_tokenReq);
  m_memberInfo = std::move(a_member);
  if (!m_tokenRequest || !m_tokenRequest->m_data || !m_memberInfo) return;
  const TokenRequestData& data = *m_tokenRequest->m_data;
  // A button that was hidden ignores quick taps, even if it is shown again in the same frame.
  const bool isDonateShown = m_donatationGiveTokensGO && m_donatationGiveTokensGO->Shown();
  if (!isDonateShown) ShowDonateDefaultView();
  const bool isOwn = GuildManager::LocalPlayerHandleID() == m_memberInfo->PlayerID;
  UIUtils::SetActive(m_otherPlayerDonationBGGO, !isOwn);
  UIUtils::SetActive(m_localPlayerDonationBGGO, isOwn);
  UIUtils::SetActive(m_tokenActionWaitTimeText, false);
  ShowSender(isOwn ? YouLT->Text() : RemoveTags(m_memberInfo->PlayerHandle), isOwn);
  UIUtils::SetPlainText(m_messageBodyText, RequestingTokensLT->Text());
  UIUtils::SetPlainText(m_donationBodyText, RequestingTokensLT->Text());
  // Trees without separate labels for token requests use those of the messages.
  UIUtils::SetActive(m_donationSenderNameText ? m_donationSenderNameText : m_messageSenderNameText, true);
  UIUtils::SetActive(m_donationBodyText, true);

  const float share = static_cast<float>(data.AmountReceived()) / static_cast<float>(std::max(data.Amount(), 1));
  if (m_donationProgressBarFill) m_donationProgressBarFill->SetFillAmount(data.Completed() ? 1 : share);
  UIUtils::SetPlainText(m_donationProgressText, fmt::format("{}/{}", data.AmountReceived(), data.Amount()));
  ShowParent(m_donationProgressBarFill, true);
  ShowParent(m_donationUnitTokenPortrait, true);
  UIUtils::SetActive(m_loadingObject, false);
  if (data.Completed()) {
    UIUtils::SetActive(m_donatationGiveTokensGO, false);
    UIUtils::SetActive(m_donationRequestFulfilledImage, true);
  } else {
    UIUtils::SetActive(m_donatationGiveTokensGO, !isOwn);
    UIUtils::SetActive(m_donationRequestFulfilledImage, false);
    ShowDonateControls();
  }
  ShowPortrait(data);
}

// Returns false during the waiting period after changing guilds. It does not apply to a player's first guild.
static bool IsSettledInGuild() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const PlayerGuildData* own = guilds ? guilds->PlayerGuildData() : nullptr;
  return !own || !own->IsTokenActionBlocked(guilds->GetGuildConfig());
}

// Returns false if the player's donations of this day, weighted by rarity, would exceed the limit of his rank.
static bool IsWithinDailyLimit(const TokenRequestData& a_data, int32_t a_count, int32_t a_others) {
  const PlayerData* player = PlayerData::Current();
  const PvPBandTemplate* band =
      player && player->PvP ? PvPRankManager::Get().GetPvPBand(player->PvP->CurrentBandID()) : nullptr;
  if (!band) return false;
  const PlayerTokenGiftingData* given = player->Info ? player->Info->TokenGiftingData.Get() : nullptr;
  const int32_t today = a_others + (given ? given->TokensGiftedToday() : 0);
  return TokenGiftingManager::Get().GetWeightedDailyLimit(a_data.Rarity(), a_count) + today <=
         band->DailyTokenDonationLimit;
}

void ChatMessageEntry::ShowDonateControls() {
  const TokenRequestData& data = *m_tokenRequest->m_data;
  const GameInstance* game = Current::Game();
  const bool hasTown = game && game->PlayerTown && game->PlayerTown->Data;
  const int32_t available = hasTown ? data.GetTokensAvailableForDonation(*game->PlayerTown->Data) : 0;
  const bool isLimited = !CanDonateToken(data, 1);
  const bool isTooNew = !isLimited && !IsSettledInGuild();
  const bool hasNone = !isLimited && !isTooNew && available < 1;
  UIUtils::SetActive(m_donationDailyLimitEmitter, isLimited);
  auto* limit = m_donationDailyLimitEmitter ? m_donationDailyLimitEmitter->Get<TooltipEmitter>() : nullptr;
  if (limit) {
    const char* key = IsWithinDailyLimit(data, 1, 0) ? "DonationRequestLimit" : "DonationLimit";
    limit->SetMessage(New<LocalizationText>("Chat", key));
  }
  UIUtils::SetActive(m_donationTooNewTooltipEmitter, isTooNew);
  UIUtils::SetActive(m_donatationNoTokensTooltipEmitter, hasNone);
  SetDonateButtonInteractable(!isLimited && !isTooNew && !hasNone);
  const int32_t needed = TokensNeeded(data);
  const LocSettings& texts = LocSettings::Current();
  if (needed == -1) {
    texts.SetAsNumberText(m_donationYouHaveTokenText, available, false);
  } else {
    texts.SetAsNumberOutOfNumber(m_donationYouHaveTokenText, available, needed);
  }
}

// Returns the number of tokens that the local player needs for the next level of the requested unit or tower. At the
// highest level, returns how many tokens the player can hold.
int32_t ChatMessageEntry::TokensNeeded(const TokenRequestData& a_data) const {
  const GameInstance* game = Current::Game();
  if (!game || !game->PlayerTown || !game->PlayerTown->Data) return 0;
  const TownInstance& town = *game->PlayerTown;
  int32_t needed = 0;
  if (dynamic_cast<const CitizenTokenRequestData*>(&a_data)) {
    const CitizenData* citizen = town.Data->GetCitizenDataByID(a_data.TemplateID());
    if (!citizen) return 0;
    needed = citizen->GetRewardTokensToLevelUp();
  } else if (dynamic_cast<const TowerTokenRequestData*>(&a_data)) {
    const DefenseTowerUnitData* tower = town.Data->GetTowerDataByID(a_data.TemplateID());
    if (!tower) return 0;
    needed = tower->GetRewardTokensToLevelUp(town);
  }
  if (needed >= 0) return needed;
  const RarityInfoTemplate* rarity = LevelInfoManager::Get().GetInfoForRarity(a_data.Rarity());
  return rarity ? rarity->m_overflowAmount : needed;
}

void ChatMessageEntry::ShowPortrait(const TokenRequestData& a_data) {
  if (dynamic_cast<const CitizenTokenRequestData*>(&a_data)) {
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_data.TemplateID());
    SpriteDisplayData::UpdateImage(m_donationUnitTokenPortrait, unit ? unit->GetInspectionIcon() : 0);
  } else if (dynamic_cast<const TowerTokenRequestData*>(&a_data)) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_data.TemplateID());
    SpriteDisplayData::UpdateImage(m_donationUnitTokenPortrait, tower ? tower->GetInspectionIcon() : 0);
  } else {
    return;
  }
  if (!m_tokenView) return;
  m_tokenView->Clear();
  m_tokenView->Init(a_data.Rarity());
}

bool ChatMessageEntry::CanDonateToken(const TokenRequestData& a_data, int32_t a_count, int32_t a_others) {
  if (!IsWithinDailyLimit(a_data, a_count, a_others)) return false;
  const int32_t before = a_data.GetAmountDonatedByPlayer(QorvUserManager::LocalPlayerHandleID());
  const int32_t bandID = PlayerData::Current()->PvP->CurrentBandID();
  return before + a_count <= TokenGiftingManager::Get().GetDonationLimit(bandID, a_data.Rarity());
}

void ChatMessageEntry::SetDonateButtonInteractable(bool a_interactable) {
  UIUtils::SetInteractive(m_donatationGiveTokensButton, a_interactable);
}
Vector3 ChatMessageEntry::DonationEmitPoint() const {
  return m_donatationGiveTokensGO ? m_donatationGiveTokensGO->Position() : Owner().Position();
}

// --- Controls ---

void ChatMessageEntry::OnDonateClicked() {
  del_OnDonateClicked.Raise(*this, 1);
}

void ChatMessageEntry::OnMemberInfoButtonClicked() {
  if (m_memberInfo && del_ShowDetails.Has()) return del_ShowDetails.Raise(*m_memberInfo);
  if (!m_chatMessage || !del_ShowUserDetails.Has()) return;
  if (const auto* event = As<QorvChat::GameEventMessage>(m_chatMessage.Get())) {
    if (event->Subject.Get()) del_ShowUserDetails.Raise(*event->Subject);
    return;
  }
  if (!AccountUtility::IsValidAccountID(m_chatMessage->AuthorID)) return;
  // The entry may show another message by then.
  QorvUserManager::Get().LoadUser(m_chatMessage->AuthorID,
                                  [self = Ref(this), message = m_chatMessage](IAuthUser& a_user) {
                                    if (self && self->m_chatMessage == message) {
                                      self->del_ShowUserDetails.Raise(a_user);
                                    }
                                  });
}

}  // namespace qorv
