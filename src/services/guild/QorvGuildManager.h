// The game's guild manager: it keeps the player's guild, its members and its safe up to date. Every minute it asks the
// game server, and at once when tokens wait that the player gives to others.
//
//   QorvGuildManager* guilds = QorvGuildManager::Instance();
//   guilds->DonateTokens(request->m_id, 2, [this](TokenDonationResponse& a_gift) { Show(a_gift); }, onError);
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "platform/timers/FrameTimers.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/GuildManager.h"
#include "simulation/guild/TokenDonations.h"

namespace qorv {

namespace Chat {
class Message;
}
class GuildSafePackage;
class PlayerData;
class PlayerGuildData;
class PlayerInfoData;
class TownData;
class UpdatePlayerGuidStateResponse;

class QorvGuildManager final : public GuildManager {
  QORV_TYPE(QorvGuildManager, GuildManager)
 public:
  static constexpr const char* PERIODIC_UPDATE_NAME = "GuildManager::PeriodicUpdate";
  static constexpr const char* TOKEN_REQUEST_MESSAGE_PREFIX = "$TokenRequest:";
  static constexpr TimeSpan AVAILABILITY_CHECK_INTERVAL{5 * TimeSpan::c_ticksPerMinute};
  static constexpr float c_secondsBetweenUpdates = 60;

  QorvGuildManager();
  ~QorvGuildManager() override;
  static QorvGuildManager* Instance();

  static Event<> OnGuildInfoUpdated;    // another guild, or none any more
  static Event<> OnGuildInfoRetrieved;  // after each look at the guild, when all of it is there
  static Event<> OnGuildInfoError;
  static Event<> OnPlayerGuildMembersUpdated;
  static Event<> OnGuildSafeUpdated;
  static Event<> RemovedFromGuildEvent;
  static Event<> LeaveGuildEvent;

  // --- The player's guild; each may be none ---
  QorvGuildInfo* LocalGuildInfo() const;
  GuildSafePackage* GuildSafeInfo() const;
  qorv::PlayerGuildData* PlayerGuildData() const;
  const Members* PlayerGuildMembers() const { return m_playerGuildMembers ? &*m_playerGuildMembers : nullptr; }
  QorvGuildMemberInfo* LocalGuildMemberInfo() const { return m_playerGuildMemberInfo.Get(); }
  GuildMemberRole LocalGuildRole() const;  // MEMBER without a guild, too
  bool CanViewPendingGuildJoinRequests() const { return LocalGuildRole() != GuildMemberRole::MEMBER; }
  const GuildConfig& GetGuildConfig() const override;

  // --- Looking at it ---
  // At the next step, with the members; nothing while a look is on its way.
  void ForceGuildInfoUpdate();
  // What is on its way still tells of the safe that the player has opened.
  void OnSafeOpened();
  void ForceUpdatePlayerGuildState(bool a_forceGetMembers);  // now
  void UpdatePlayerGuildState();                             // when it is time
  bool UpdatedGuildRecently() const;                         // in the last 10 seconds
  bool ShouldCheckForGuildAvailability() const;
  float SecondsToNextGuildUpdate() const;
  // A letter tells that a guild has accepted him: then it is looked at.
  void OnTakenIn(const std::string& a_guildID);
  void ClearGuildInfo();
  void KickedFromGuild() { OnLeaveGuild(); }
  bool Paused() const { return m_pauseCount > 0; }
  void SetPaused(bool a_paused);  // counted

  // --- Tokens (GuildTokens.cpp) ---
  // Called with none when the guild knows of it.
  void MakeTokenRequest(Ref<TokenRequestData> a_tokenRequest, Failed a_completeHandler);
  // Leaves with the next look at the guild; then only are the tokens taken from the player. Gifts for one request are
  // joined, and those who gave the first one are told. Nobody is told of gifts that come too late, or above the limits.
  using Donated = std::function<void(TokenDonationResponse&)>;
  void DonateTokens(const GUID& a_requestID, int32_t a_amount, Donated a_successHandler, Failed a_errorHandler);
  bool IsGiving(const GUID& a_requestID) const;  // the gift waits, or is on its way
  void CSRDismissTokenRequest();
  static bool IsTokenRequestMessage(const std::string& a_msg);
  static bool IsTokenRequestMessage(const Chat::Message& a_msg);
  static std::string GetTokenRequestIDFromMessage(const Chat::Message& a_msg);

  // --- Members and scores (GuildMembers.cpp) ---
  // Called with none when they could not be had.
  void GetGuildMembers(const std::string& a_guildID, std::function<void(const Members*)> a_onLoad);
  void ReconcileGuildScore(const std::string& a_guildID);
  void RemoveGuildMaster();  // for customer service

  void OnCreateInstance() override;

 protected:
  const char* API_NAME() const override { return "QorvGuildAPI"; }
  void OnJoinGuild(const Response& a_reply) override;
  void OnReceivedPlayerGuild(QorvGuildInfo* a_newGuild) override;
  void OnRemovedFromGuild() override;
  void OnRemovedOtherPlayer(const std::string& a_otherPlayerID) override;
  void OnCreateGuild(const Response& a_reply) override;
  void OnGuildServiceAvailabilityChanged(bool /*a_available*/) override {}
  void OnLeaveGuild() override;
  void OnLeaveGuildRequested() override { m_waitingOnLeaveGuildResponse = true; }
  void OnLeaveGuildResponse() override { m_waitingOnLeaveGuildResponse = false; }

 private:
  struct DonateQueueEntry {
    GUID m_requestID;
    int32_t m_amount = 0;
    Donated m_successHandler;
    Failed m_errorHandler;
  };
  using Donations = std::vector<DonateQueueEntry>;
  // One look at the guild, with the gifts that it has taken along.
  struct Update {
    std::string playerID;
    Ref<PlayerData> player;  // his data: those that were loaded since know of his gifts already
    int32_t gone;            // as m_goneCount was
    bool getMembers;
    Donations donations;
  };

  Routine PeriodicUpdateCR();
  void Step();
  Ref<qorv::PlayerGuildData> SavedGuildData() const;  // that of the player's data; may be none
  void ForEachGuildData(const std::function<void(qorv::PlayerGuildData&)>& a_change) const;
  void OnPlayerGuildStateUpdated(const Response* a_reply, const Update& a_update);
  void TakeGuildState(const Ref<UpdatePlayerGuidStateResponse>& a_state, const Update& a_update);
  bool IsLate(const Update& a_update) const;
  void FinishUpdate(const UpdatePlayerGuidStateResponse& a_state, const Update& a_update);
  void ReportUpdateError(const GuildError& a_error);
  void UpdateGuildSafe(Ref<GuildSafePackage> a_guildSafeInfo);

  Donations GetDonateList();
  void HandleBatchTokenDonationResponse(const CompletedTokenDonations& a_completedDonations,
                                        const TokenDonationErrors& a_donationErrors, const Update& a_update);
  static void OnTokenDonateSuccess(TokenDonationResponse& a_donationData, PlayerInfoData& a_playerInfo,
                                   TownData& a_townData);

  static Routine GetGuildMemberList(std::string a_url, std::string a_guildID,
                                    std::function<void(const Members*)> a_onLoad);
  void CheckPlayerGuildMembersUpdateResponse(const Members& a_memberList);

  DateTime m_lastGuildServiceCheckTime;
  Donations m_donateQueue;
  std::vector<GUID> m_giftsUnderWay;
  TimerAbsolute m_tokenCheckTimer;
  TimerAbsolute m_guildCheckTimer;
  int32_t m_updatesRunning = 0;
  int32_t m_goneCount = 0;  // of guilds and safes that are gone: what is told of them comes too late
  int32_t m_pauseCount = 0;
  bool m_waitingOnLeaveGuildResponse = false;
  std::optional<Members> m_playerGuildMembers;
  Ref<QorvGuildMemberInfo> m_playerGuildMemberInfo;
  Ref<GuildSafePackage> m_guildSafeInfo;
  Ref<qorv::PlayerGuildData> m_playerGuildData;
  Ref<qorv::PlayerGuildData> m_savedGuildData;  // those of the player's data, as they were last seen
  std::string m_guildServiceURL;
  bool m_hasDisplayedUpdateGuildErrorThisSession = false;
};

}  // namespace qorv
