#include "services/guild/GuildManager.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/files/Cipher.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/SharedPicture.h"
#include "services/guild/GuildMessages.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildConfigHelper.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(GuildManager) {
  QORV_FIELDS(m_localGuildInfo);
}

Event<> GuildManager::OnGuildMembersUpdated;

GuildManager::GuildManager() = default;
GuildManager::~GuildManager() = default;

static void Call(const GuildManager::Done& a_done) {
  if (a_done) a_done();
}

// --- The player's guild ---

std::string GuildManager::LocalPlayerGuildID() const {
  return LocalGuild() ? LocalGuild()->GuildID : std::string();
}
std::string GuildManager::GuildMemberChatChannel() const {
  return LocalGuild() ? LocalGuild()->MemberChatChannel : std::string();
}
std::string GuildManager::GuildOfficerChatChannel() const {
  return LocalGuild() ? LocalGuild()->OfficerChatChannel : std::string();
}
std::string GuildManager::LocalPlayerHandleID() {
  return LoginPort::Get().HandleID();
}

void GuildManager::SetGuildServiceEnabled(bool a_enabled) {
  if (m_guildServiceEnabled == a_enabled) return;
  OnGuildServiceAvailabilityChanged(a_enabled);
  m_guildServiceEnabled = a_enabled;
}

void GuildManager::UpdatePlayerGuildInfo(Ref<QorvGuildInfo> a_guild,
                                         std::function<void(QorvGuildInfo*)> a_onRecievedGuild) {
  if (!a_guild && m_localGuildInfo) OnRemovedFromGuild();
  OnReceivedPlayerGuild(a_guild.Get());
  m_localGuildInfo = a_guild;
  if (a_onRecievedGuild) a_onRecievedGuild(a_guild.Get());
}

void GuildManager::UpdateGuildMemberList(
    const Members& a_memberList,
    const std::function<void(const Members&, bool a_hasGuildMaster)>& a_onRecievedMembers) {
  const bool hasMaster = std::ranges::any_of(
      a_memberList, [](const Ref<QorvGuildMemberInfo>& a_member) { return a_member->Role == GuildMemberRole::MASTER; });
  if (a_onRecievedMembers) a_onRecievedMembers(a_memberList, hasMaster);
  OnGuildMembersUpdated.Raise();
}

// --- Sending commands ---

void GuildManager::SendCommand(const std::string& a_method, QVServiceClient::Form a_form, Callback a_onReply,
                               bool a_mustBeKnown) {
  const std::string id = Cipher::NewGuid();
  a_form.emplace_back("RequestID", Value(id));
  const std::string url = API() + a_method;
  const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(url, a_form);
  if (!call) return a_onReply(nullptr);
  const auto onEnd = [this, account = Account::Number(), id, a_onReply, a_mustBeKnown](const Response* a_reply) {
    // The response belongs to an account that is no longer signed in.
    if (Account::HasChangedSince(account)) return a_onReply(nullptr);
    if (!a_reply) QVServiceClient::AddAbandonedRequest(id);
    a_onReply(a_reply);
    if (!a_reply && a_mustBeKnown) ClientPort::Get().ReloadWhenIdle();
    const Ref<GuildError> error = a_reply && a_reply->StatusCode != 0 ? ExtractGuildError(*a_reply) : nullptr;
    if (error) OnCommandRefused(*error);
  };
  Runnable::Run(SendAgainCR(call, url, std::move(a_form), onEnd), "GuildCommand");
}

Routine GuildManager::SendAgainCR(Ref<QVServiceClient::ServiceRequest> a_call, std::string a_url,
                                  QVServiceClient::Form a_form, Callback a_onReply) {
  const int32_t account = Account::Number();
  const double lastStart = Clock::Real() + 20;  // timeouts double with each attempt, and the player is waiting
  co_await a_call;
  for (int retries = 3; !a_call->Response && retries > 0 && Clock::Real() < lastStart; --retries) {
    co_await Seconds(4);
    if (Account::HasChangedSince(account)) break;  // the server would run the command for the new account
    const Ref<QVServiceClient::ServiceRequest> next = QVServiceClient::Request(a_url, a_form);
    if (!next) break;
    a_call = next;
    co_await a_call;
  }
  a_onReply(a_call->Response.Get());
}

Ref<LocalizationText> GuildManager::TextFor(const Response* a_reply) const {
  const Ref<GuildError> error = a_reply ? ExtractGuildError(*a_reply) : nullptr;
  return error ? GetGuildConfig().GetLocalizationTextForError(*error) : GetGuildConfig().DefaultGuildErrorMessage();
}

GuildManager::Callback GuildManager::MakeResponseHandler(std::function<void(const Response&)> a_onDone,
                                                         Failed a_onError) {
  return [this, a_onDone = std::move(a_onDone), a_onError = std::move(a_onError)](const Response* a_reply) {
    if (a_reply && a_reply->StatusCode == 0) {
      a_onDone(*a_reply);
    } else {
      const Ref<LocalizationText> why = TextFor(a_reply);
      if (a_onError) a_onError(why);
    }
  };
}

GuildManager::Callback GuildManager::MakeJoinGuildResponseHandler(const std::string& a_playerID, Done a_onDone,
                                                                  Failed a_onError) {
  const auto onDone = [this, a_playerID, a_onDone](const Response& a_reply) {
    if (a_playerID == LocalPlayerHandleID()) OnJoinGuild(a_reply);
    Call(a_onDone);
  };
  return MakeResponseHandler(onDone, std::move(a_onError));
}

// Makes a response handler for commands that do not need the response's data.
static std::function<void(const GuildManager::Response&)> Then(GuildManager::Done a_onDone) {
  return [a_onDone = std::move(a_onDone)](const GuildManager::Response&) { Call(a_onDone); };
}

static QVServiceClient::Form Data(const Ref<Object>& a_message) {
  return {{"a_data", Value(a_message)}};
}

namespace {

// The player's data when a command was sent. If the player has been loaded again since, the new data already includes
// the payment.
struct Payer {
  const Ref<PlayerData> player{PlayerData::Current()};
  bool IsCurrentPlayer() const { return player && player == PlayerData::Current(); }
};

}  // namespace

// --- Creating and editing guilds ---

void GuildManager::CreateGuild(const std::string& a_name, const std::string& a_description,
                               const std::string& a_bannerImage, const std::string& a_MotD,
                               GuildRecruitmentStatus a_recruiting, std::optional<int32_t> a_minLevel, Done a_onDone,
                               Failed a_onError) {
  const auto message = New<CreateGuildMessage>();
  message->Name = a_name;
  message->Description = a_description;
  if (!a_bannerImage.empty()) message->BannerImage = a_bannerImage;
  message->MotD = a_MotD;
  message->Recruiting = a_recruiting;
  message->MinLevel = a_minLevel;
  message->PlayerID = LocalPlayerHandleID();
  message->Price = GetGuildConfig().CreateGuildResourceCost().Amount();
  const auto onDone = [this, payer = Payer(), a_onDone](const Response& a_reply) {
    OnCreateGuild(a_reply);
    if (payer.IsCurrentPlayer()) GuildConfigHelper::PurchaseCreateGuild(GetGuildConfig());
    Call(a_onDone);
  };
  SendCommand("CreateGuild", Data(message), MakeResponseHandler(onDone, std::move(a_onError)), true);
}

void GuildManager::MasterEditGuild(const std::optional<std::string>& a_description,
                                   std::optional<GuildRecruitmentStatus> a_recruiting,
                                   const std::string& a_bannerImageKey, const std::optional<std::string>& a_MotD,
                                   std::optional<int32_t> a_minLevel, Done a_onDone, Failed a_onError) {
  const auto message = New<MasterEditGuildMessage>();
  message->PlayerID = LocalPlayerHandleID();
  message->Description = a_description;
  message->Recruiting = a_recruiting;
  message->Banner = a_bannerImageKey;
  message->MotD = a_MotD;
  message->MinLevel = a_minLevel;
  message->Price = GetGuildConfig().ChangeGuildBannerResourceCost().Amount();
  const bool hasNewBanner = !a_bannerImageKey.empty();
  const auto onDone = [this, payer = Payer(), hasNewBanner, a_onDone](const Response&) {
    if (hasNewBanner && payer.IsCurrentPlayer()) GuildConfigHelper::PurchaseChangeGuildBanner(GetGuildConfig());
    Call(a_onDone);
  };
  SendCommand("MasterEditGuild", Data(message), MakeResponseHandler(onDone, std::move(a_onError)), hasNewBanner);
}

void GuildManager::OfficerEditGuild(const std::optional<std::string>& a_description,
                                    std::optional<GuildRecruitmentStatus> a_recruiting,
                                    const std::optional<std::string>& a_MotD, std::optional<int32_t> a_minLevel,
                                    Done a_onDone, Failed a_onError) {
  const auto message = New<OfficerEditGuildMessage>();
  message->PlayerID = LocalPlayerHandleID();
  message->Description = a_description;
  message->Recruiting = a_recruiting;
  message->MotD = a_MotD;
  message->MinLevel = a_minLevel;
  SendCommand("OfficerEditGuild", Data(message), MakeResponseHandler(Then(std::move(a_onDone)), std::move(a_onError)));
}

void GuildManager::ChangeGuildBanner(const std::string& a_bannerImageKey, Done a_onDone, Failed a_onError) {
  const auto onDone = [this, payer = Payer(), a_onDone](const Response&) {
    if (payer.IsCurrentPlayer()) GuildConfigHelper::PurchaseChangeGuildBanner(GetGuildConfig());
    Call(a_onDone);
  };
  SendCommand("ChangeGuildBanner",
              {{"a_playerID", Value(LocalPlayerHandleID())},
               {"a_bannerImageKey", Value(a_bannerImageKey)},
               {"a_price", Value(GetGuildConfig().ChangeGuildBannerResourceCost().Amount())}},
              MakeResponseHandler(onDone, std::move(a_onError)), true);
}

void GuildManager::SetGuildRecruitmentStatus(const std::string& a_guildID, GuildRecruitmentStatus a_recruitmentStatus) {
  const auto message = New<SetGuildRecruitmentStatusMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = LocalPlayerHandleID();
  message->Status = a_recruitmentStatus;
  SendCommand("SetGuildRecruitmentStatus", Data(message), MakeResponseHandler(Then(nullptr), nullptr));
}

void GuildManager::DeleteGuild(const std::string& a_guildID, Done a_onSuccessfulDelete, Failed a_onError) {
  SendCommand("DeleteGuild", {{"a_guildID", Value(a_guildID)}},
              MakeResponseHandler(Then(std::move(a_onSuccessfulDelete)), std::move(a_onError)));
}

void GuildManager::CSREditGuild(const std::string& a_guildID, std::map<std::string, std::string> a_updatedProperties,
                                Done a_onDone, Failed a_onError) {
  const auto message = New<EditGuildMessage>();
  message->GuildID = a_guildID;
  message->UpdatedProperties = std::move(a_updatedProperties);
  SendCommand("CSREditGuild", Data(message), MakeResponseHandler(Then(std::move(a_onDone)), std::move(a_onError)));
}

// --- Members ---

void GuildManager::AddGuildMember(const std::string& a_guildID, const std::string& a_playerID, bool a_isCSR,
                                  GuildMemberRole a_role, Done a_onDone, Failed a_onError) {
  const auto message = New<AddGuildMemberMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = a_playerID;
  message->Role = a_role;
  message->IsCSR = a_isCSR;
  SendCommand("AddMember", Data(message),
              MakeJoinGuildResponseHandler(a_playerID, std::move(a_onDone), std::move(a_onError)), true);
}

void GuildManager::RemoveGuildMember(const std::string& a_guildID, const std::string& a_playerID,
                                     Done a_onSuccessfulRemoval, Failed a_onError, bool a_deleteRequests,
                                     bool a_isCSR) {
  const auto message = New<RemoveGuildMemberMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = a_playerID;
  message->RemoverID = LocalPlayerHandleID();
  message->DeleteRequests = a_deleteRequests;
  message->IsCSR = a_isCSR;
  const auto onDone = [this, a_playerID, a_onSuccessfulRemoval](const Response&) {
    OnRemovedOtherPlayer(a_playerID);
    Call(a_onSuccessfulRemoval);
  };
  SendCommand("RemoveMember", Data(message), MakeResponseHandler(onDone, std::move(a_onError)));
}

void GuildManager::SetGuildMemberRole(const std::string& a_guildID, const std::string& a_playerID,
                                      GuildMemberRole a_role, Done a_onDone, Failed a_onError) {
  const auto message = New<SetGuildMemberRoleMessage>();
  message->RequestingPlayerID = LocalPlayerHandleID();
  message->TargetPlayerID = a_playerID;
  message->GuildID = a_guildID;
  message->Role = a_role;
  SendCommand("SetGuildMemberRole", Data(message),
              MakeResponseHandler(Then(std::move(a_onDone)), std::move(a_onError)));
}

void GuildManager::EditGuildMember(const std::string& a_guildID, const std::string& a_playerID, GuildMemberRole a_role,
                                   bool a_isCSR, Done a_onDone, Failed a_onError) {
  const auto message = New<EditGuildMemberMessage>();
  message->IsCSR = a_isCSR;
  message->GuildID = a_guildID;
  message->PlayerID = a_playerID;
  message->Role = a_role;
  SendCommand("EditMember", Data(message), MakeResponseHandler(Then(std::move(a_onDone)), std::move(a_onError)));
}

void GuildManager::UsurpGuildMaster(const std::string& a_guildID, int32_t a_primaryAmount, int32_t a_secondaryAmount,
                                    Done a_onDone, Failed a_onError) {
  const auto message = New<UsurpGuildMasterMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = LocalPlayerHandleID();
  message->PrimaryCost = a_primaryAmount;
  message->SecondaryCost = a_secondaryAmount;
  const auto pay = [this, a_primaryAmount, a_secondaryAmount] {
    const GuildConfig& config = GetGuildConfig();
    if (a_secondaryAmount < 1) {
      GuildConfigHelper::PurchaseUsurpGuildMasterNormal(config);
    } else if (const PayThroughTemplate* split =
                   PayThroughManager::Find(config.UsurpGuildMasterResourceCost().ResourceType())) {
      GuildConfigHelper::PurchaseUsurpGuildMasterPayThrough(config, *split, a_primaryAmount, a_secondaryAmount);
    }
  };
  const auto onDone = [payer = Payer(), pay, a_onDone](const Response&) {
    if (payer.IsCurrentPlayer()) pay();
    Call(a_onDone);
  };
  SendCommand("UsurpGuildMaster", Data(message), MakeResponseHandler(onDone, std::move(a_onError)), true);
}

void GuildManager::LeaveGuild(Done a_onDone, Failed a_onError) {
  OnLeaveGuildRequested();
  const auto onDone = [this, a_onDone](const Response&) {
    OnLeaveGuild();
    Call(a_onDone);
  };
  SendCommand("LeaveGuild", {{"a_playerID", Value(LocalPlayerHandleID())}},
              [this, handle = MakeResponseHandler(onDone, std::move(a_onError))](const Response* a_reply) {
                OnLeaveGuildResponse();
                handle(a_reply);
              });
}

// --- Invitations and requests to join ---

void GuildManager::InvitePlayer(const std::string& a_guildID, const std::string& a_playerID, Failed a_onError) {
  const auto message = New<GuildInviteMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = a_playerID;
  SendCommand("InvitePlayer", Data(message), MakeResponseHandler(Then(nullptr), std::move(a_onError)));
}

void GuildManager::RequestMembership(const std::string& a_guildID, Done a_onDone, Failed a_onError) {
  const auto message = New<RequestMembershipMessage>();
  message->GuildID = a_guildID;
  message->PlayerID = LocalPlayerHandleID();
  SendCommand("RequestMembership", Data(message),
              MakeJoinGuildResponseHandler(LocalPlayerHandleID(), std::move(a_onDone), std::move(a_onError)));
}

template <class Message>
static Ref<Object> Answer(const std::string& a_guildID, const std::string& a_playerID, GuildMembershipAction a_action,
                          GuildMemberRole a_role) {
  const auto message = New<Message>();
  message->GuildID = a_guildID;
  message->PlayerID = a_playerID;
  message->Action = a_action;
  message->Role = a_role;
  return message;
}
void GuildManager::UpdateInvite(const std::string& a_guildID, const std::string& a_playerID,
                                GuildMembershipAction a_action, GuildMemberRole a_role, Failed a_onError) {
  SendCommand("UpdateInvite", Data(Answer<UpdateInviteMessage>(a_guildID, a_playerID, a_action, a_role)),
              MakeJoinGuildResponseHandler(a_playerID, nullptr, std::move(a_onError)));
}
void GuildManager::UpdateMembershipRequest(const std::string& a_guildID, const std::string& a_playerID,
                                           GuildMembershipAction a_action, GuildMemberRole a_role, Done a_onDone,
                                           Failed a_onError) {
  SendCommand("UpdateRequest", Data(Answer<UpdateMembershipRequestMessage>(a_guildID, a_playerID, a_action, a_role)),
              MakeResponseHandler(Then(std::move(a_onDone)), std::move(a_onError)));
}

// --- Queries ---

static Ref<GuildError> Error(GuildErrorCode a_code, const char* a_name = "", const std::string& a_value = "") {
  const auto error = New<GuildError>(a_code);
  if (*a_name) error->AddParam(a_name, a_value);
  return error;
}

template <class T>
void GuildManager::FindList(const std::string& a_method, QVServiceClient::Form a_form,
                            std::function<void(const std::vector<Ref<T>>&)> a_onFound, Failed a_onError,
                            Ref<GuildError> a_absent, bool a_isEmptyAbsent) {
  const auto onDone = [this, a_onFound, a_onError, a_absent, a_isEmptyAbsent](const Response& a_reply) {
    auto found = a_reply.Get<std::optional<std::vector<Ref<T>>>>();
    if (found) std::erase(*found, nullptr);
    if (!found || (found->empty() && a_isEmptyAbsent)) {
      if (a_onError) a_onError(GetGuildConfig().GetLocalizationTextForError(*a_absent));
    } else if (a_onFound) {
      a_onFound(*found);
    }
  };
  const Callback onReply = MakeResponseHandler(onDone, a_onError);
  if (!QVServiceClient::Request(API() + a_method, std::move(a_form), onReply)) onReply(nullptr);
}

void GuildManager::FindGuild(const std::string& a_method, QVServiceClient::Form a_form,
                             std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError) {
  const auto onDone = [this, a_onGuild, a_onError](const Response& a_reply) {
    auto guild = a_reply.Get<Ref<QorvGuildInfo>>();
    if (guild && guild->GuildID.empty()) guild = nullptr;  // an invalid response
    if (!guild && a_onError) {
      a_onError(GetGuildConfig().GetLocalizationTextForError(GuildErrorCode::Unknown));
    } else if (a_onGuild) {
      a_onGuild(guild.Get());
    }
  };
  const Callback onReply = MakeResponseHandler(onDone, a_onError);
  if (!QVServiceClient::Request(API() + a_method, std::move(a_form), onReply)) onReply(nullptr);
}

void GuildManager::BrowseGuilds(int32_t a_page, int32_t a_pageSize, int32_t a_maxMembership,
                                std::optional<int32_t> a_playerLevel,
                                std::function<void(const Guilds&)> a_onReceivedGuildList, Failed a_onError) {
  const auto message = New<BrowseGuildMessage>();
  message->Page = a_page;
  message->PageSize = a_pageSize;
  message->MaxMembership = a_maxMembership;
  message->PlayerLevel = a_playerLevel;
  FindList("BrowseGuilds", Data(message), std::move(a_onReceivedGuildList), std::move(a_onError),
           Error(GuildErrorCode::EmptyGuildList), true);
}
void GuildManager::SearchGuilds(const std::string& a_namePrefix,
                                std::function<void(const Guilds&)> a_onReceivedGuildList, Failed a_onError) {
  FindList("SearchGuilds", {{"a_namePrefix", Value(a_namePrefix)}}, std::move(a_onReceivedGuildList),
           std::move(a_onError), Error(GuildErrorCode::SearchFail, "namePrefix", a_namePrefix), true);
}

void GuildManager::GetGuildByName(const std::string& a_guildName, std::function<void(QorvGuildInfo*)> a_onGuild,
                                  Failed a_onError) {
  FindGuild("GetGuildByName", {{"a_guildName", Value(a_guildName)}}, std::move(a_onGuild), std::move(a_onError));
}
void GuildManager::GetGuildByID(const std::string& a_guildID, std::function<void(QorvGuildInfo*)> a_onGuild,
                                Failed a_onError) {
  FindGuild("GetGuildByID", {{"a_guildID", Value(a_guildID)}}, std::move(a_onGuild), std::move(a_onError));
}
void GuildManager::GetOtherPlayersGuild(const std::string& a_playerID, std::function<void(QorvGuildInfo*)> a_onGuild,
                                        Failed a_onError) {
  FindGuild("GetGuildForPlayer", {{"a_playerID", Value(a_playerID)}}, std::move(a_onGuild), std::move(a_onError));
}
void GuildManager::GetPlayerGuild(std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError) {
  const auto onDone = [this, a_onGuild](const Response& a_reply) {
    SetGuildServiceEnabled(true);
    UpdatePlayerGuildInfo(a_reply.Get<Ref<QorvGuildInfo>>(), a_onGuild);
  };
  const Callback onReply = MakeResponseHandler(onDone, std::move(a_onError));
  const bool isSent =
      QVServiceClient::Request(API() + "GetPlayerGuild", {{"a_playerID", Value(LocalPlayerHandleID())}}, onReply);
  if (!isSent) onReply(nullptr);
}

void GuildManager::GetGuildInvites(const std::string& a_guildID,
                                   std::function<void(const PendingJoins&)> a_onReceivedInvites, Failed a_onError) {
  if (a_guildID.empty()) return;
  FindList("GetGuildInvites", {{"a_guildID", Value(a_guildID)}}, std::move(a_onReceivedInvites), std::move(a_onError),
           Error(GuildErrorCode::NoInvites, "guild", a_guildID), false);
}
void GuildManager::GetGuildMembershipRequests(const std::string& a_guildID,
                                              std::function<void(const PendingJoins&)> a_onReceivedRequests,
                                              Failed a_onError) {
  if (a_guildID.empty()) return;
  FindList("GetGuildRequests", {{"a_guildID", Value(a_guildID)}}, std::move(a_onReceivedRequests), std::move(a_onError),
           Error(GuildErrorCode::NoRequests, "guild", a_guildID), false);
}
void GuildManager::GetPlayerInvites(std::function<void(const Guilds&)> a_onReceivedInvites, Failed a_onError) {
  FindList("GetPlayerInvites", {}, std::move(a_onReceivedInvites), std::move(a_onError),
           Error(GuildErrorCode::NoInvites), false);
}
void GuildManager::GetPlayerGuildMembershipRequests(std::function<void(const Guilds&)> a_onReceivedRequests,
                                                    Failed a_onError) {
  FindList("GetPlayerRequests", {}, std::move(a_onReceivedRequests), std::move(a_onError),
           Error(GuildErrorCode::NoRequests), false);
}

// --- Banners ---

void GuildManager::GetAvailableBannerImages(bool a_refresh,
                                            std::function<void(const BannerImages&)> a_onBannerImagesLoaded) {
  if (a_onBannerImagesLoaded) m_waitingForBannerImages.push_back(std::move(a_onBannerImagesLoaded));
  if (m_requestingBannerImages) return;
  if (!m_bannerImageCache.empty() && !a_refresh) return AnswerBannerRequests();
  m_requestingBannerImages = true;
  const Callback onReply = [this](const Response* a_reply) {
    BannerImages banners;
    Guarded(this, "reading the guild banners", [&] {
      const Json list = a_reply && a_reply->StatusCode == 0 ? Json::Parse(a_reply->Data.value_or("")) : Json();
      for (const Json& item : list.Items()) {
        const std::string key = item["bannerImageKey"].AsText().value_or("");
        const auto same = std::ranges::find(banners, key, &BannerImage::first);
        BannerImage& banner = same == banners.end() ? banners.emplace_back(key, "") : *same;
        banner.second = item["bannerImageUrl"].AsText().value_or("");
      }
    });
    if (!banners.empty()) m_bannerImageCache = std::move(banners);
    m_requestingBannerImages = false;
    AnswerBannerRequests();
  };
  if (!QVServiceClient::Request(API() + "GetAvailableBannerImages", {}, onReply)) onReply(nullptr);
}

void GuildManager::AnswerBannerRequests() {
  const BannerImages banners = m_bannerImageCache;
  for (const auto& waiting : std::exchange(m_waitingForBannerImages, {})) {
    Guarded(this, "a callback for the guild banners", [&] { waiting(banners); });
  }
}

void GuildManager::LoadBannerImage(const BannerImage& a_banner,
                                   std::function<void(const BannerImage&, Ref<Sprite>)> a_onLoaded) {
  Runnable::Run(LoadBannerImageCR(a_banner, std::move(a_onLoaded)), "LoadBannerImage_" + a_banner.first);
}
Routine GuildManager::LoadBannerImageCR(BannerImage a_banner,
                                        std::function<void(const BannerImage&, Ref<Sprite>)> a_onLoaded) {
  const Ref<SharedPicture> picture = SharedPicture::Of(a_banner.second);
  if (!picture->texture) {
    const Ref<QVWWW::Request> request = QVWWW::RequestContents(a_banner.second);
    co_await request;
    if (request->Status() == QVWWW::Status::Success) picture->texture = request->texture();
  }
  if (picture->texture && a_onLoaded) a_onLoaded(a_banner, SpriteHelpers::CreateSprite(picture->texture));
}

// --- Errors ---

Ref<GuildError> GuildManager::ExtractGuildError(const Response& a_reply) {
  if (a_reply.StatusCode != QVServiceClient::ERROR || a_reply.Data.value_or("").empty()) return New<GuildError>();
  Ref<GuildError> error{SerializerBridge::FromJson(*a_reply.Data).GetObject<GuildError>()};
  if (error && error->ErrorCode == GuildErrorCode::GuildServiceDisabled && Instance()) {
    Instance()->SetGuildServiceEnabled(false);
  }
  return error;
}

std::string GuildManager::GetLogString(const GuildError* a_error) {
  return a_error ? a_error->ToString() : std::string();
}

}  // namespace qorv
