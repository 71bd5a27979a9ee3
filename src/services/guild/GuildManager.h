// The client of the guild service: whatever players do with guilds is one call here. Each answers once, with what was
// asked for or with the text to show. A game's own manager derives from it and fills in the hooks.
//
//   QorvGuildManager::Instance()->SearchGuilds("Oak", [this](const GuildManager::Guilds& a_found) { Show(a_found); },
//                                              [this](const Ref<LocalizationText>& a_why) { Tell(a_why); });
//
// What costs something goes through QueuedGuildRequest instead, behind the actions of the player.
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
  using BannerImage = std::pair<std::string, std::string>;  // its key, and where it is
  using BannerImages = std::vector<BannerImage>;

  GuildManager();
  ~GuildManager() override;

  static Event<> OnGuildMembersUpdated;

  // --- The player's guild ---
  GuildInfo* LocalGuild() const { return m_localGuildInfo.Get(); }  // none while he is in none
  bool LocalPlayerIsGuildMember() const { return LocalGuild() != nullptr; }
  std::string LocalPlayerGuildID() const;
  std::string GuildMemberChatChannel() const;  // empty without a guild
  std::string GuildOfficerChatChannel() const;
  static std::string LocalPlayerHandleID();  // by which guilds know the player
  bool GuildServiceEnabled() const { return m_guildServiceEnabled; }
  void SetGuildServiceEnabled(bool a_enabled);

  // --- Commands; either callback may be none ---
  void CreateGuild(const std::string& a_name, const std::string& a_description, const std::string& a_bannerImage,
                   const std::string& a_MotD, GuildRecruitmentStatus a_recruiting, std::optional<int32_t> a_minLevel,
                   Done a_onDone, Failed a_onError);
  void MasterEditGuild(const std::string& a_description, std::optional<GuildRecruitmentStatus> a_recruiting,
                       const std::string& a_bannerImageKey, const std::string& a_MotD,
                       std::optional<int32_t> a_minLevel, Done a_onDone, Failed a_onError);
  void OfficerEditGuild(const std::string& a_description, std::optional<GuildRecruitmentStatus> a_recruiting,
                        const std::string& a_MotD, std::optional<int32_t> a_minLevel, Done a_onDone, Failed a_onError);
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
  // With a secondary amount a part of the price is paid in another resource.
  void UsurpGuildMaster(const std::string& a_guildID, int32_t a_primaryAmount, int32_t a_secondaryAmount, Done a_onDone,
                        Failed a_onError);
  void LeaveGuild(Done a_onDone, Failed a_onError);

  void InvitePlayer(const std::string& a_guildID, const std::string& a_playerID, Failed a_onError);
  void UpdateInvite(const std::string& a_guildID, const std::string& a_playerID, GuildMembershipAction a_action,
                    GuildMemberRole a_role, Failed a_onError);
  void RequestMembership(const std::string& a_guildID, Done a_onDone, Failed a_onError);
  void UpdateMembershipRequest(const std::string& a_guildID, const std::string& a_playerID,
                               GuildMembershipAction a_action, GuildMemberRole a_role, Done a_onDone, Failed a_onError);

  // --- Lookups ---
  // Without a hit these two answer with an error.
  void BrowseGuilds(int32_t a_page, int32_t a_pageSize, int32_t a_maxMembership, std::optional<int32_t> a_playerLevel,
                    std::function<void(const Guilds&)> a_onReceivedGuildList, Failed a_onError);
  void SearchGuilds(const std::string& a_namePrefix, std::function<void(const Guilds&)> a_onReceivedGuildList,
                    Failed a_onError);
  void GetGuildByName(const std::string& a_guildName, std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);
  void GetGuildByID(const std::string& a_guildID, std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);
  // A player without a guild is an error; who takes none of these is called with none.
  void GetOtherPlayersGuild(const std::string& a_playerID, std::function<void(QorvGuildInfo*)> a_onGuild,
                            Failed a_onError);
  void GetPlayerGuild(std::function<void(QorvGuildInfo*)> a_onGuild, Failed a_onError);  // may be none
  void GetGuildInvites(const std::string& a_guildID, std::function<void(const PendingJoins&)> a_onReceivedInvites,
                       Failed a_onError);
  void GetGuildMembershipRequests(const std::string& a_guildID,
                                  std::function<void(const PendingJoins&)> a_onReceivedRequests, Failed a_onError);
  void GetPlayerInvites(std::function<void(const Guilds&)> a_onReceivedInvites, Failed a_onError);
  void GetPlayerGuildMembershipRequests(std::function<void(const Guilds&)> a_onReceivedRequests, Failed a_onError);

  // --- Banners ---
  // They are asked for once, and again to refresh them. Without an answer those that are known are given.
  void GetAvailableBannerImages(bool a_refresh, std::function<void(const BannerImages&)> a_onBannerImagesLoaded);
  // Nobody is told of one that cannot be had.
  void LoadBannerImage(const BannerImage& a_banner, std::function<void(const BannerImage&, Ref<Sprite>)> a_onLoaded);

  // --- Errors ---
  // None for a refusal that says no reason which can be read. A service that is off is noted.
  static Ref<GuildError> ExtractGuildError(const Response& a_reply);
  static std::string GetLogString(const GuildError* a_error);

  // --- What the game's manager has learned ---
  void UpdatePlayerGuildInfo(Ref<QorvGuildInfo> a_guild, std::function<void(QorvGuildInfo*)> a_onRecievedGuild);
  void UpdateGuildMemberList(const Members& a_memberList,
                             const std::function<void(const Members&, bool a_hasGuildMaster)>& a_onRecievedMembers);

 protected:
  using Callback = QVServiceClient::Callback;

  std::string API() const { return std::string(API_NAME()) + "/"; }
  // The reply comes exactly once; none when nobody has answered. The call is numbered, so that the server carries it
  // out once, and is sent again while its answer stays away. The server may have done it all the same: what costs gold
  // or tokens, or makes the player a member, must be known.
  void SendCommand(const std::string& a_method, QVServiceClient::Form a_form, Callback a_onReply,
                   bool a_mustBeKnown = false);
  Callback MakeResponseHandler(std::function<void(const Response&)> a_onDone, Failed a_onError);
  Ref<LocalizationText> TextFor(const Response* a_reply) const;  // why it failed

  // --- Hooks ---
  virtual const char* API_NAME() const { return "GuildAPI"; }
  virtual const GuildConfig& GetGuildConfig() const = 0;
  virtual void OnJoinGuild(const Response& a_reply) = 0;
  virtual void OnReceivedPlayerGuild(QorvGuildInfo* a_newGuild) = 0;  // the one before is still held
  virtual void OnRemovedFromGuild() = 0;
  virtual void OnRemovedOtherPlayer(const std::string& a_otherPlayerID) = 0;
  virtual void OnCreateGuild(const Response& a_reply) = 0;
  virtual void OnGuildServiceAvailabilityChanged(bool a_available) = 0;  // the flag still has its old value
  virtual void OnLeaveGuild() = 0;
  virtual void OnLeaveGuildRequested() = 0;
  virtual void OnLeaveGuildResponse() = 0;  // whatever it is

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
