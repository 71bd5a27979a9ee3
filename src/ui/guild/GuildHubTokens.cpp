// Part of GuildChatView: requesting and donating tokens, and the button that jumps to new requests.
#include <algorithm>
#include <typeinfo>

#include "analytics/events/QorvAnalytics.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rules/ActivityRequirements.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenDonations.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/flow/GuildGifts.h"
#include "ui/flow/OpenScreen.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/TokenRequestPickerUI.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/widgets/NumChildrenChanged.h"

namespace qorv {

// --- Conditions ---

static const std::vector<Ref<TokenRequest>>* OpenRequests() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const QorvGuildInfo* guild = guilds ? guilds->LocalGuildInfo() : nullptr;
  return guild ? &guild->ActiveTokenRequests() : nullptr;
}

// Returns true if the player has been in the guild long enough to request and donate tokens.
static bool IsSettled() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !guilds->LocalPlayerIsGuildMember()) return false;
  const PlayerGuildData* own = guilds->PlayerGuildData();
  return !own || !own->IsTokenActionBlocked(guilds->GetGuildConfig());
}

static int32_t CurrentBandID() {
  const PlayerData* player = PlayerData::Current();
  return player && player->PvP ? player->PvP->CurrentBandID() : 0;
}
static const PvPBandTemplate* CurrentBand() {
  return PvPRankManager::Get().GetPvPBand(CurrentBandID());
}
static int32_t GivenToday() {
  const PlayerData* player = PlayerData::Current();
  const PlayerTokenGiftingData* gifts = player && player->Info ? player->Info->TokenGiftingData.Get() : nullptr;
  return gifts ? gifts->TokensGiftedToday() : 0;
}

TokenRequest* GuildChatView::GetLocalPlayerActiveTokenRequest() {
  const std::vector<Ref<TokenRequest>>* requests = OpenRequests();
  if (!requests) return nullptr;
  const std::string player = GuildManager::LocalPlayerHandleID();
  for (const Ref<TokenRequest>& request : *requests) {
    const bool isOwn = request && request->m_data && request->m_data->PlayerID() == player;
    if (isOwn && request->m_expireTime.AsDateTime() > TimeUtility::Server()) return request.Get();
  }
  return nullptr;
}

bool GuildChatView::CanRequestTokens() {
  return IsSettled() && !GetLocalPlayerActiveTokenRequest();
}

bool GuildChatView::ShouldNotifyPlayerAboutRequest(const TokenRequest& a_request, int32_t a_dailyDonateTotal,
                                                   const PvPBandTemplate& a_currentBandTemplate) {
  const PlayerData* player = PlayerData::Current();
  const TokenGiftingManager& limits = TokenGiftingManager::Get();
  const std::string id = GuildManager::LocalPlayerHandleID();
  if (!a_request.m_data || a_request.m_data->PlayerID() == id || a_request.IsCompleted()) return false;
  if (!player || !player->Town) return false;
  const TokenRequestData& data = *a_request.m_data;
  const int32_t weight = limits.GetWeightedDailyLimit(data.Rarity(), 1);
  if (weight + a_dailyDonateTotal > a_currentBandTemplate.DailyTokenDonationLimit) return false;
  const int32_t limit = limits.GetDonationLimit(CurrentBandID(), data.Rarity());
  if (data.GetAmountDonatedByPlayer(id) + 1 > limit) return false;
  const TimeSpan duration = QorvGuildManager::Instance()->GetGuildConfig().TokenRequestDuration();
  if (a_request.m_expireTime.AsDateTime() - duration < LastOpenTime) return false;
  return data.GetTokensAvailableForDonation(*player->Town) >= 1;
}
bool GuildChatView::ShouldNotifyPlayerAboutRequest(const TokenRequest& a_request) {
  const PvPBandTemplate* band = CurrentBand();
  return band && ShouldNotifyPlayerAboutRequest(a_request, GivenToday(), *band);
}

bool GuildChatView::CanDonateTokens() {
  if (!IsSettled()) return false;
  const std::vector<Ref<TokenRequest>>& requests = *OpenRequests();
  numDonationNotifications = static_cast<int32_t>(std::ranges::count_if(
      requests, [](const Ref<TokenRequest>& a_request) { return ShouldNotifyPlayerAboutRequest(*a_request); }));
  return numDonationNotifications >= 1;
}

// --- Request button ---

void GuildChatView::ForceRefreshRequestButton() {
  m_requestButtonUpdateCR.Stop();
  m_requestButtonUpdateCR = Start(RequestButtonCR());
}

float GuildChatView::ShowTimer(TimeSpan a_left, TimeSpan a_whole) {
  UIUtils::SetActive(m_TimerGO, true);
  LocSettings::Current().FormatWithTime(m_TimerText, a_left);
  if (m_TimerProgressFillImage && a_whole > TimeSpan()) {
    m_TimerProgressFillImage->SetFillAmount(static_cast<float>(a_left.TotalSeconds() / a_whole.TotalSeconds()));
  }
  return a_left.Minutes() >= 1 ? static_cast<float>(a_left.Seconds() + 1) : 1;
}

Routine GuildChatView::RequestButtonCR() {
  co_await NextFrame();
  UIUtils::SetInteractive(m_RequestTokensButton, false);
  UIUtils::SetActive(m_RequestTokensNotif, false);
  UIUtils::SetActive(m_CannotRequestTokens_TooNewGO, false);
  UIUtils::SetActive(m_CannotRequestTokens_OutstandingRequestGO, false);
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  co_await While([] { return !QorvGuildManager::Instance()->LocalPlayerIsGuildMember(); });
  const GuildConfig& rules = guilds->GetGuildConfig();
  while (true) {
    float seconds = 1;
    const PlayerGuildData* own = guilds->PlayerGuildData();
    const bool isTooNew = own && own->IsTokenActionBlocked(rules);
    const TokenRequest* open = GetLocalPlayerActiveTokenRequest();
    const bool isAsking = open || m_localFakeRequestMessage || m_requestingTokens;
    const bool canAsk = !isTooNew && !isAsking && QorvChat::Initialized();
    UIUtils::SetActive(m_TimerGO, isTooNew || open);
    if (isTooNew) {
      seconds = ShowTimer(own->TokenActionWait(rules), rules.TokenActionDelay());
    } else if (open) {
      seconds = ShowTimer(open->m_expireTime.AsDateTime() - TimeUtility::Server(), rules.TokenRequestDuration());
    }
    UIUtils::SetActive(m_CannotRequestTokens_TooNewGO, isTooNew);
    UIUtils::SetActive(m_CannotRequestTokens_OutstandingRequestGO, !isTooNew && isAsking);
    UIUtils::SetInteractive(m_RequestTokensButton, canAsk);
    UIUtils::SetActive(m_RequestTokensNotif, canAsk);
    co_await RealSeconds(seconds);
  }
}

// --- Requesting ---

void GuildChatView::OnRequestTokensButtonClicked() {
  auto* picker = OpenScreen<TokenRequestPickerUI>(&QorvUISettings::TokenRequestPickerTID);
  m_requestPicker = picker;
  if (!picker) return;
  picker->OnUnitTokenRequested.Add(this, &GuildChatView::OnTokensRequested);
  picker->del_OnClosed = [self = Ref(this)] {
    if (self) self->OnTokenRequestPickerClosed();
  };
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->OverlayTownNameplate(false, false, false);
}
void GuildChatView::OnTokenRequestPickerClosed() {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->OverlayTownNameplate(true, false, false);
  UpdateRequests();  // the player may have used tokens for a level-up
}

static Ref<TokenRequestData> RequestFor(const ArsenalTokenEntry& a_token) {
  const int32_t amount = TokenGiftingManager::Get().GetRequestLimit(CurrentBandID(), a_token.Rarity());
  const std::string player = GuildManager::LocalPlayerHandleID();
  if (const Ref<CitizenData>& unit = a_token.GetCitizenData()) {
    return New<CitizenTokenRequestData>(*unit, amount, player);
  }
  const Ref<DefenseTowerUnitData>& tower = a_token.GetTowerData();
  return tower ? New<TowerTokenRequestData>(*tower, amount, player) : nullptr;
}

static void ReportTokenRequest(const TokenRequestData& a_data) {
  QorvAnalytics::TokensRequested(a_data.TemplateID());
  const bool isUnit = dynamic_cast<const CitizenTokenRequestData*>(&a_data) != nullptr;
  TellMissions({New<RequestTokenFactionData>(isUnit, a_data.Faction())}, ToldTo::Both);
}

void GuildChatView::OnTokensRequested(ArsenalTokenEntry* a_token) {
  const Ref<TokenRequestData> data = a_token && !m_requestingTokens ? RequestFor(*a_token) : nullptr;
  if (!data) return;
  m_requestingTokens = true;
  UIUtils::SetInteractive(m_RequestTokensButton, false);
  UIUtils::SetActive(m_RequestTokensNotif, false);
  UIUtils::SetActive(m_CannotRequestTokens_OutstandingRequestGO, true);
  CreateFakeTokenRequest(data);
  const auto onDone = [self = Ref(this), data](const Ref<LocalizationText>& a_error) {
    if (a_error) {
      QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), a_error);
    } else {
      ReportTokenRequest(*data);
    }
    if (self) self->OnTokensRequestDone(*data, !a_error);
  };
  QorvGuildManager::Instance()->MakeTokenRequest(data, onDone);
}

void GuildChatView::OnTokensRequestDone(const TokenRequestData& a_data, bool a_isAccepted) {
  m_requestingTokens = false;
  if (!a_isAccepted) {
    RemoveFakeRequestMessage(a_data);
  } else if (Screens::Gifts()) {
    Screens::Gifts()->UpdateGuildInfo([self = Ref(this)](QorvGuildInfo*) {
      if (self) self->UpdateView();
    });
  }
  ForceRefreshRequestButton();
}

// --- Placeholder in the chat until the guild data contains the request ---

void GuildChatView::CreateFakeTokenRequest(const Ref<TokenRequestData>& a_data) {
  const auto message = New<Chat::Message>();
  message->CreateTime = TimeUtility::Server();
  message->AuthorID = GuildManager::LocalPlayerHandleID();
  message->FromSystem = true;
  message->Text = QorvGuildManager::TOKEN_REQUEST_MESSAGE_PREFIX;
  message->ChannelName = m_memberChatChannel;
  m_localFakeRequestMessage = AddChatMessage(message, false, true);
  if (!m_localFakeRequestMessage) return;
  const auto request = New<TokenRequest>();
  request->m_data = a_data;
  request->m_expireTime = QorvTime(TimeUtility::Server() + TimeSpan::FromMinutes(5));
  m_localFakeRequestMessage->SetTokenRequest(request, QorvGuildManager::Instance()->LocalGuildMemberInfo());
  ShowEmptyPrompt();
  ScrollToBottom();
}
void GuildChatView::RemoveFakeRequestMessage(const TokenRequestData& a_data) {
  const Node node = m_localFakeRequestMessage;
  if (!node || !node->TokenRequest() || node->TokenRequest()->m_data->PlayerID() != a_data.PlayerID()) return;
  m_localFakeRequestMessage = nullptr;
  RemoveNode(node->m_message.Get());
}

void GuildChatView::OnGuildInfoRetrieved() {
  CheckGifts();
  VerifyDonationAmount();
  const std::vector<Ref<TokenRequest>>* requests = OpenRequests();
  if (!requests) return;
  bool isNew = false;
  for (const Ref<TokenRequest>& request : *requests) {
    // OnGuildMembersUpdated, which also updates the lines, is not raised after each update.
    const Node shown = FindRequest(request->m_id);
    if (shown && request->m_data) shown->SetTokenRequest(request, shown->Member());
    const auto waiting = m_pendingTokenRequests.extract(request->m_id.ID());
    if (!waiting || !request->m_data) continue;
    RemoveFakeRequestMessage(*request->m_data);
    if (AddChatMessage(waiting.mapped(), false, false)) isNew = true;
  }
  DisableGiftsOverLimit();
  if (!isNew) return;
  SortRows();
  if (!IsScrolledUp()) ScrollToBottom();
}

void GuildChatView::OnRetrievedGuildForTokenRequests(const QorvGuildInfo* a_guild, const Messages& a_messages) {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildManager::Members* members = guilds->PlayerGuildMembers();
  if (!a_guild || !members) return;
  for (const Ref<Chat::Message>& message : a_messages) {
    if (!message->FromSystem || !QorvGuildManager::IsTokenRequestMessage(*message)) continue;
    const std::string id = QorvGuildManager::GetTokenRequestIDFromMessage(*message);
    for (const Ref<TokenRequest>& request : a_guild->ActiveTokenRequests()) {
      if (request->m_id.ToString() != id || !request->m_data) continue;
      const bool isMember = std::ranges::any_of(*members, [&](const Ref<QorvGuildMemberInfo>& a_member) {
        return a_member && a_member->PlayerID == request->m_data->PlayerID();
      });
      if (!isMember) break;
      RemoveFakeRequestMessage(*request->m_data);
      AddChatMessage(message, false, false);
      break;
    }
  }
}

void GuildChatView::OnTokenRequestUpdated(ChatMessageEntry& a_line, TokenRequest& a_request,
                                          QorvGuildMemberInfo& a_member) {
  if (const Node node = FindNode(a_line.ChatMessage())) node->SetTokenRequest(&a_request, &a_member);
  DisableGiftsOverLimit();  // the line itself does not consider unconfirmed donations
}

// --- Donating ---

GuildChatView::Node GuildChatView::FindRequest(const GUID& a_requestID) const {
  for (const auto& [message, node] : m_entries) {
    if (node->TokenRequest() && node->TokenRequest()->m_id == a_requestID) return node;
  }
  return nullptr;
}

static void ReportGift(const TokenDonationResponse& a_gift) {
  const TokenRequestData& data = *a_gift.m_request;
  QorvAnalytics::TokensDonated(data.TemplateID(), data.PlayerID());
  const int32_t given = data.GetAmountDonatedByPlayer(GuildManager::LocalPlayerHandleID());
  if (given < TokenGiftingManager::Get().GetDonationLimit(CurrentBandID(), data.Rarity())) return;
  TellMissions({New<MissionSentMaxGuildTokensToPlayerData>()}, ToldTo::Both);
}

// Returns true if the player can donate another token, including the unconfirmed donations in the limits.
bool GuildChatView::CanGive(const TokenRequest& a_request) const {
  const PlayerData* player = PlayerData::Current();
  const TokenGiftingManager& limits = TokenGiftingManager::Get();
  if (!player || !player->Town) return false;
  const TokenRequestData& data = *a_request.m_data;
  int32_t count = 1;
  int32_t ofSameKind = 0;
  int32_t others = 0;
  for (const auto& [id, given] : m_gifts) {
    if (id == a_request.m_id) {
      count += given;
    } else if (const Node node = FindRequest(id); node && node->TokenRequest()->m_data) {
      const TokenRequestData& other = *node->TokenRequest()->m_data;
      others += limits.GetWeightedDailyLimit(other.Rarity(), given);
      if (typeid(other) == typeid(data) && other.TemplateID() == data.TemplateID()) ofSameKind += given;
    }
  }
  return count <= data.DonationsRemaining() &&
         count + ofSameKind <= data.GetTokensAvailableForDonation(*player->Town) &&
         ChatMessageEntry::CanDonateToken(data, count, others);
}

// Disables donating where a limit is reached. Donations are sent together, and the server would refuse all of them if
// one exceeds a limit.
void GuildChatView::DisableGiftsOverLimit() {
  for (const auto& [message, node] : m_entries) {
    const Ref<qorv::TokenRequest>& request = node->TokenRequest();
    if (!node->Entry || !request || !request->m_data) continue;
    if (!CanGive(*request)) node->Entry->SetDonateButtonInteractable(false);
  }
}

void GuildChatView::OnDonationSubmitted(ChatMessageEntry& a_record, int32_t a_amount) {
  const TokenRequest* request = a_record.TokenRequest();
  if (!request || !request->m_data) return;
  const GUID id = request->m_id;
  m_gifts[id] += a_amount;
  DisableGiftsOverLimit();
  const auto onDone = [self = Ref(this), id](TokenDonationResponse& a_gift) {
    ReportGift(a_gift);
    if (self) self->OnDonated(id, a_gift);
  };
  const auto onError = [self = Ref(this), id](const Ref<LocalizationText>& a_why) {
    if (self) self->OnDonationFailed(id, a_why);
  };
  QorvGuildManager::Instance()->DonateTokens(id, a_amount, onDone, onError);
}

void GuildChatView::UpdateRequests() {
  for (const auto& [message, node] : m_entries) {
    if (node->TokenRequest()) node->SetTokenRequest(node->TokenRequest(), node->Member());
  }
  DisableGiftsOverLimit();
}

// Updates all requests, because they share the daily limit and may be for the same tokens.
void GuildChatView::EndGift(const GUID& a_requestID) {
  // The player may have donated more tokens since these were sent.
  const int32_t remaining = QorvGuildManager::Instance()->UnconfirmedDonations(a_requestID);
  if (remaining > 0) {
    m_gifts[a_requestID] = remaining;
  } else {
    m_gifts.erase(a_requestID);
  }
  UpdateRequests();
}

void GuildChatView::OnDonated(const GUID& a_requestID, const TokenDonationResponse& a_gift) {
  const Ref<QorvGuildInfo> guild(QorvGuildManager::Instance()->LocalGuildInfo());
  if (m_GuildInfoView && guild) m_GuildInfoView->UpdateView(guild);
  const Node node = FindRequest(a_requestID);
  if (node) node->TokenRequest()->m_data = a_gift.m_request;
  EndGift(a_requestID);
  if (!m_resourceShowerSettings) m_resourceShowerSettings = New<ResourceShowerSettings>();
  WorldRegionTownNameHUDUI* top = Screens::TopBar();
  if (top && node && node->Entry) {
    top->GenerateResourceShowerForMissingResources(node->Entry->DonationEmitPoint(), m_resourceShowerSettings.Get());
  }
}

void GuildChatView::OnDonationFailed(const GUID& a_requestID, const Ref<LocalizationText>& a_why) {
  const Node node = FindRequest(a_requestID);
  // The server's response also contains the guild data, with the donations of other members.
  if (const std::vector<Ref<TokenRequest>>* requests = node ? OpenRequests() : nullptr) {
    for (const Ref<TokenRequest>& request : *requests) {
      if (request->m_id == a_requestID && request->m_data) node->TokenRequest()->m_data = request->m_data;
    }
  }
  EndGift(a_requestID);
  if (!node || !node->Entry)
    return HUDFloatyTxt::EmitCenteredFloatyText(a_why, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  SceneObject& line = node->Entry->Owner();
  const Vector3 offset = node->Entry->DonationEmitPoint() - line.Position();
  HUDFloatyTxt::EmitFloatyTextFromObject(a_why, &line, {offset.x, offset.y}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void GuildChatView::CheckGifts() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  std::vector<GUID> dropped;
  for (const auto& [gift, count] : m_gifts) {
    if (guilds->UnconfirmedDonations(gift) == 0) dropped.push_back(gift);
  }
  for (const GUID& gift : dropped) EndGift(gift);
}

// --- Button that jumps to new requests ---

Routine GuildChatView::DelayedTokenEvaluation() {
  co_await Seconds(0.5f);
  if (m_collectTokenRequests) EvaluateTokenRequestsAreActiveForJumpIndicator();
}

bool GuildChatView::IsOpenRequest(const ChatCullNodeData& a_node) const {
  const PlayerData* player = PlayerData::Current();
  const GuildManager::Members* members = QorvGuildManager::Instance()->PlayerGuildMembers();
  if (a_node.Entry || !a_node.CullNode() || !player || !player->Town || !members || members->empty()) return false;
  const std::string id = QorvGuildManager::GetTokenRequestIDFromMessage(*a_node.m_message);
  const std::vector<Ref<TokenRequest>>& requests = *OpenRequests();
  const auto found = std::ranges::find_if(
      requests, [&](const Ref<TokenRequest>& a_request) { return a_request->m_id.ToString() == id; });
  if (found == requests.end() || !(*found)->m_data) return false;
  const TokenRequestData& data = *(*found)->m_data;
  return !data.Completed() && data.PlayerID() != GuildManager::LocalPlayerHandleID() &&
         data.GetTokensAvailableForDonation(*player->Town) >= 1 && ChatMessageEntry::CanDonateToken(data, 1);
}

void GuildChatView::EvaluateTokenRequestsAreActiveForJumpIndicator() {
  m_collectTokenRequests = false;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const PlayerGuildData* own = guilds->PlayerGuildData();
  const bool isTooNew = own && own->TokenActionWait(guilds->GetGuildConfig()) > TimeSpan();
  const std::vector<Ref<TokenRequest>>* requests = OpenRequests();
  if (isTooNew || !requests || requests->empty()) m_tokenCullNodeData.clear();
  std::erase_if(m_tokenCullNodeData, [this](const Node& a_node) { return !IsOpenRequest(*a_node); });
  for (const Node& node : m_tokenCullNodeData) {
    node->CullNode()->Add<NumChildrenChanged>()->OnChildrenChanged.Add(this, &GuildChatView::TokenRequestViewed);
  }
  ShowJumpToRequest();
}

void GuildChatView::TokenRequestViewed(NumChildrenChanged* a_watcher) {
  const SceneObject* row = &a_watcher->Owner();
  std::erase_if(m_tokenCullNodeData, [&](const Node& a_node) { return a_node->CullNode() == row; });
  Destroy(a_watcher);
  ShowJumpToRequest();
}

void GuildChatView::ShowJumpToRequest() {
  UIUtils::SetActive(m_jumpToFirstActiveTokenGO, !m_tokenCullNodeData.empty());
  UIUtils::SetMadlibArgs(m_jumpToActiveTokenCountText, LocSettings::GENERIC_NUMBER_MADLIB,
                         Value(static_cast<int32_t>(m_tokenCullNodeData.size())), true);
}

void GuildChatView::ScrollToFirstActive() {
  if (m_scrollCR.Running() || m_tokenCullNodeData.empty()) return;
  const Ref<ScreenRect> row(m_tokenCullNodeData.back()->CullNode()->Rect());
  ScrollRectUtils::ScrollRectToTopCenterItem(m_chatMessagesScrollRect, row, 50, m_scrollTime);
}

// --- Achievement for donations ---

int32_t GuildChatView::GetNumberOfDonationsInAchievement() {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  if (!missions) return -1;
  for (const Ref<MissionGroupInstance>& group : missions->GetNonDailyMissionGroups()) {
    if (group->TemplateID() != DONATION_ACHIEVEMENT_GROUP_ID || group->IsComplete()) continue;
    for (int32_t i = group->MissionCount() - 1; i >= 0; --i) {
      MissionInstance* mission = group->GetSubMission(i);
      if (!mission->IsComplete()) return mission->Progress();
    }
    return -1;
  }
  return -1;
}

// Informs the missions of donations that the server has counted but this client has not. QorvGuildManager reports the
// donations of the current update itself, before OnGuildInfoRetrieved.
void GuildChatView::VerifyDonationAmount() {
  constexpr int64_t c_mostAtOnce = 10'000;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const QorvGuildMemberInfo* own = guilds ? guilds->LocalGuildMemberInfo() : nullptr;
  const int32_t achieved = GetNumberOfDonationsInAchievement();
  if (!own || achieved == -1 || own->TokenDonationCount == -1) return;
  const int64_t missing = std::min(int64_t{own->TokenDonationCount} - achieved, c_mostAtOnce);
  for (int64_t i = 0; i < missing; ++i) {
    TellMissions({New<MissionCardDonatedData>()}, ToldTo::Both);
    ServerActionManager::SendAction(New<CardDonateAction>());
  }
}

}  // namespace qorv
