// The client of the guild service, with one function for each action and query. Each call ends with one of its
// callbacks: with the result, or with an error message to show. QorvGuildManager derives from this class and implements
// the hooks.
//
//   QorvGuildManager::Instance()->SearchGuilds("Oak", [this](const GuildManager::Guilds& a_found) { Show(a_found); },
//                                              [this](const Ref<LocalizationText>& a_why) { Tell(a_why); });
//
// Actions that cost something must be sent through QueuedGuildRequest, which runs them after the player's earlier
// actions.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/events/Event.h"
#include "net/QVServiceClient.h"
#include "platform/instances/Singleton.h"
#include "services/guild/GuildInfo.h"

namespace qorv {

class GuildConfig;
class GuildError;
class LocalizationText;
class Sprite;

class GuildManager : public Singleton<GuildManager> {
  QORV_TYPE(GuildManager, Singleton<GuildManager>)
 public:
  static constexpr const char* GUILD_ERROR_SECTION = "GuildError";
  static constexpr int32_t MAX_GUILD_MEMBERS = 20;
  static bool IsFull(const GuildInfo& a_guild) { return a_guild.MemberCount >= MAX_GUILD_MEMBERS; }
  static constexpr int32_t DEFAULT_PAGE_SIZE = 10;

  using Response = QVServiceClient::ServiceResponse;
  using Done = std::function<void()>;
  using Failed = std::function<void(const Ref<LocalizationText>&)>;
  using Guilds = std::vector<Ref<QorvGuildInfo>>;
  using Members = std::vector<Ref<QorvGuildMemberInfo>>;
  using PendingJoins = std::vector<Ref<QorvGuildPendingJoinInfo>>;
  using BannerImage = std::pair<std::string, std::string>;  // key and URL
  using BannerImages = std::vector<BannerImage>;

  GuildManager();
  ~GuildManager() override;

  static Event<> OnGuildMembersUpdated;

  // --- The player's guild ---
  GuildInfo* LocalGuild() const { return m_localGuildInfo.Get(); }  // null if the player is in no guild
  bool LocalPlayerIsGuildMember() const { return LocalGuild() != nullptr; }
  std::string LocalPlayerGuildID() const;
  std::string GuildMemberChatChannel() const;  // empty without a guild
  std::string GuildOfficerChatChannel() const;
  static std::string LocalPlayerHandleID();  // the player's id in guilds
  bool GuildServiceEnabled() const { return m_guildServiceEnabled; }
  void SetGuildServiceEnabled(bool a_enabled);

  // --- Commands. The callbacks may be null ---
  void CreateGuild(const std::string& a_name, const std::string& a_description, const std::string& a_bannerImage,
                   const std::string& a_MotD, GuildRecruitmentStatus a_recruiting, std::optional<int32_t> a_minLevel,
                   Done a_onDone, Failed a_onError);
  // MasterEditGuild and OfficerEditGuild change only what is given. An empty a_bannerImageKey keeps the banner.
  void MasterEditGuild(const std::optional<std::string>& a_description,
                       std::optional<GuildRecruitmentStatus> a_recruiting, const std::string& a_bannerImageKey,
                       const std::optional<std::string>& a_MotD, std::optional<int32_t> a_minLevel, Done a_onDone,
                       Failed a_onError);
  void OfficerEditGuild(const std::optional<std::string>& a_description,
                        std::optional<GuildRecruitmentStatus> a_recruiting, const std::optional<std::string>& a_MotD,
                        std::optional<int32_t> a_minLevel, Done a_onDone, Failed a_onError);
  void ChangeGuildBanner(const std::string& a_bannerImageKey, Done a_onDone, Failed a_onError);
  void SetGuildRecruitmentStatus(const std::string& a_guildID, GuildRecruitmentStatus a_recruitmentStatus);
  void DeleteGuild(const std::string& a_guildID, Done a_onSuccessfulDelete, Failed a_onError);
  void CSREditGuild(const std::string& a_guildID, std::map<std::string, std::string> a_updatedProperties, Done a_onDone,
                    Failed a_onError);

  void AddGuildMember(const std::string& a_guildID, const std::string& a_playerID, bool a_isCSR, GuildMemberRole a_role,
                      Done a_onDone, Failed a_onError);
  void RemoveGuildMember(const std::string& a_guildID, const std::string& a_playerID, Done a_onSuccessfulRemoval,
                         Failed a_onError, bool a_deleteRequests, bool a_isCSR);
  void SetGuildMemberRole(const std::string& a_guildID, const std::string& a_playerID, GuildMemberRole a_role,
                          Done a_onDone, Failed a_onError);
  void EditGuildMember(const std::string& a_guildID, const std::string& a_playerID, GuildMemberRole a_role,
                       bool a_isCSR, Done a_onDone, Failed a_onError);
  // If a_secondaryAmount is not 0, part of the price is paid in another resource.
  void UsurpGuildMaster(const std::string& a_guildID, int32_t a_primaryAmount, int32_t a_secondaryAmount, Done a_onDone,
                        Failed a_onError);
  void LeaveGuild(Done a_onDone, Failed a_onError);

  void InvitePlayer(const std::string& a_guildID, const std::string& a_playerID, Failed a_onError);
  void UpdateInvite(const std::string& a_guildID, const std::string& a_playerID, GuildMembershipAction a_action,
                    GuildMemberRole a_role, Failed a_onError);
  void RequestMembership(const std::string& a_guildID, Done a_onDone, Failed a_onError);
  void UpdateMembershipRequest(const std::string& a_guildID, const std::string& a_playerID,
                               GuildMembershipAction a_action, GuildMemberRole a_role, Done a_onDone, Failed a_onError);

  // --- Queries ---
  // BrowseGuilds and SearchGuilds call a_onError if no guild is found.
  void BrowseGuilds(int32_t a_page, int32_t a_pageSize, int32_t a_maxMembership, std::optional<int32_t> a_playerLevel,
                    std::function<void(const Guilds&)> a_onReceivedGuildList, Failed a_onError);
  void SearchGuilds(const std::string& a_namePrefix, std::function<void(const Guilds&)> a_onReceivedGuildList,
                    Failed a_onError);
  void GetGuildByName(const std::string& a_guildName, std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);
  void GetGuildByID(const std::string& a_guildID, std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);
  // Calls a_onError if the player is in no guild. If a_onError is null, a_onGuild is called with null instead.
  void GetOtherPlayersGuild(const std::string& a_playerID, std::function<void(QorvGuildInfo*)> a_onGuild,
                            Failed a_onError);
  void GetPlayerGuild(std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);  // a_onGuild may get null
  void GetGuildInvites(const std::string& a_guildID, std::function<void(const PendingJoins&)> a_onReceivedInvites,
                       Failed a_onError);
  void GetGuildMembershipRequests(const std::string& a_guildID,
                                  std::function<void(const PendingJoins&)> a_onReceivedRequests, Failed a_onError);
  void GetPlayerInvites(std::function<void(const Guilds&)> a_onReceivedInvites, Failed a_onError);
  void GetPlayerGuildMembershipRequests(std::function<void(const Guilds&)> a_onReceivedRequests, Failed a_onError);

  // --- Banners ---
  // The list is cached and requested again only if a_refresh is true. If the request fails, the callback gets the
  // cached list.
  void GetAvailableBannerImages(bool a_refresh, std::function<void(const BannerImages&)> a_onBannerImagesLoaded);
  // The callback is not called if the banner cannot be loaded.
  void LoadBannerImage(const BannerImage& a_banner, std::function<void(const BannerImage&, Ref<Sprite>)> a_onLoaded);

  // --- Errors ---
  // Returns null if the error cannot be parsed. If the error says that the service is disabled, GuildServiceEnabled
  // becomes false.
  static Ref<GuildError> ExtractGuildError(const Response& a_reply);
  static std::string GetLogString(const GuildError* a_error);

  // --- Updates from QorvGuildManager ---
  void UpdatePlayerGuildInfo(Ref<QorvGuildInfo> a_guild, std::function<void(QorvGuildInfo*)> a_onRecievedGuild);
  void UpdateGuildMemberList(const Members& a_memberList,
                             const std::function<void(const Members&, bool a_hasGuildMaster)>& a_onRecievedMembers);

 protected:
  using Callback = QVServiceClient::Callback;

  std::string API() const { return std::string(API_NAME()) + "/"; }
  // Sends a command with a unique id, so that the server runs it only once, and repeats it if there is no response.
  // a_onReply is called exactly once, with null if all attempts fail. The server may have run the command even then.
  // Set a_mustBeKnown for commands that cost something or make the player a member: if all attempts fail, the player is
  // then loaded again.
  void SendCommand(const std::string& a_method, QVServiceClient::Form a_form, Callback a_onReply,
                   bool a_mustBeKnown = false);
  Callback MakeResponseHandler(std::function<void(const Response&)> a_onDone, Failed a_onError);
  Ref<LocalizationText> TextFor(const Response* a_reply) const;  // the error message to show

  // --- Hooks ---
  virtual const char* API_NAME() const { return "GuildAPI"; }
  virtual const GuildConfig& GetGuildConfig() const = 0;
  virtual void OnJoinGuild(const Response& a_reply) = 0;
  virtual void OnReceivedPlayerGuild(QorvGuildInfo* a_newGuild) = 0;  // called before LocalGuild changes
  virtual void OnRemovedFromGuild() = 0;
  virtual void OnRemovedOtherPlayer(const std::string& a_otherPlayerID) = 0;
  virtual void OnCreateGuild(const Response& a_reply) = 0;
  virtual void OnGuildServiceAvailabilityChanged(bool a_available) = 0;  // called before GuildServiceEnabled changes
  virtual void OnLeaveGuild() = 0;
  virtual void OnLeaveGuildRequested() = 0;
  virtual void OnLeaveGuildResponse() = 0;                       // called when LeaveGuild ends, also after an error
  virtual void OnCommandRefused(const GuildError& a_error) = 0;  // called after the command's own callback

  Ref<GuildInfo> m_localGuildInfo;

 private:
  void FindGuild(const std::string& a_method, QVServiceClient::Form a_form,
                 std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);
  template <class T>
  void FindList(const std::string& a_method, QVServiceClient::Form a_form,
                std::function<void(const std::vector<Ref<T>>&)> a_onFound, Failed a_onError, Ref<GuildError> a_absent,
                bool a_isEmptyAbsent);
  static Routine SendAgainCR(Ref<QVServiceClient::ServiceRequest> a_call, std::string a_url,
                             QVServiceClient::Form a_form, Callback a_onReply);
  static Routine LoadBannerImageCR(BannerImage a_banner,
                                   std::function<void(const BannerImage&, Ref<Sprite>)> a_onLoaded);
  Callback MakeJoinGuildResponseHandler(const std::string& a_playerID, Done a_onDone, Failed a_onError);
  void AnswerBannerRequests();

  bool m_guildServiceEnabled = true;
  bool m_requestingBannerImages = false;
  BannerImages m_bannerImageCache;
  std::vector<std::function<void(const BannerImages&)>> m_waitingForBannerImages;
};

}  // namespace qorv
