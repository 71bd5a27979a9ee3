// Keeps the player's guild, its members and its safe up to date. Requests them from the game server every minute, and
// sooner if the player donates tokens.
//
//   QorvGuildManager* guilds = QorvGuildManager::Instance();
//   guilds->DonateTokens(request->m_id, 2, [this](TokenDonationResponse& a_gift) { Show(a_gift); }, onError);
#pragma once

#include <cstdint>
#include <functional>
#include <map>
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
  static constexpr float c_secondsToRetry = 5;  // if the first update after joining fails

  QorvGuildManager();
  ~QorvGuildManager() override;
  static QorvGuildManager* Instance();  // created at first use; null while the program is shutting down

  static Event<> OnGuildInfoUpdated;    // the player has another guild, or was removed from his guild
  static Event<> OnGuildInfoRetrieved;  // after each complete update of the guild
  static Event<> OnGuildInfoError;      // after a refused update, and if donations got no response
  static Event<> OnPlayerGuildMembersUpdated;
  static Event<> OnGuildSafeUpdated;
  static Event<> RemovedFromGuildEvent;
  static Event<> LeaveGuildEvent;

  // --- The player's guild. All pointers may be null ---
  QorvGuildInfo* LocalGuildInfo() const;
  GuildSafePackage* GuildSafeInfo() const;
  qorv::PlayerGuildData* PlayerGuildData() const;
  const Members* PlayerGuildMembers() const { return m_playerGuildMembers ? &*m_playerGuildMembers : nullptr; }
  QorvGuildMemberInfo* LocalGuildMemberInfo() const { return m_playerGuildMemberInfo.Get(); }
  GuildMemberRole LocalGuildRole() const;  // MEMBER if the player is in no guild
  bool CanViewPendingGuildJoinRequests() const { return LocalGuildRole() != GuildMemberRole::MEMBER; }
  const GuildConfig& GetGuildConfig() const override;

  // --- Updating the player's guild ---
  // Requests the guild and its members in the next frame in which the player has a guild and updates are not paused.
  // Does nothing while an update is running.
  void ForceGuildInfoUpdate();
  // Discards the response of a running update, which may still contain the safe that the player has opened.
  void OnSafeOpened();
  void ForceUpdatePlayerGuildState(bool a_forceGetMembers);  // immediately
  void UpdatePlayerGuildState();                             // only if an update is due
  bool UpdatedGuildRecently() const;                         // within the last 10 seconds
  bool ShouldCheckForGuildAvailability() const;
  float SecondsToNextGuildUpdate() const;
  // Must be called when the player learns by mail that a guild has accepted him.
  void OnAcceptedIntoGuild(const std::string& a_guildID);
  // Must be called when the player learns by mail that he was removed from a guild. Displays a message, unless he has
  // another guild or has already seen it.
  void OnRemovalReported();
  void ClearGuildInfo();
  void KickedFromGuild() { OnLeaveGuild(); }
  bool Paused() const { return m_pauseCount > 0; }
  void SetPaused(bool a_paused);  // counted: call it with false as often as with true

  // --- Tokens (GuildTokens.cpp) ---
  // The callback gets null on success, otherwise an error message.
  void MakeTokenRequest(Ref<TokenRequestData> a_tokenRequest, Failed a_completeHandler);
  // Queues a donation for the next update of the guild. The tokens are removed from the player only when the server has
  // confirmed it. Donations for the same request are combined, and only the callbacks of the first one are called. No
  // callback is called if the request has ended or a limit is reached.
  using Donated = std::function<void(TokenDonationResponse&)>;
  void DonateTokens(const GUID& a_requestID, int32_t a_amount, Donated a_successHandler, Failed a_errorHandler);
  // The number of tokens for this request that are queued or being sent.
  int32_t UnconfirmedDonations(const GUID& a_requestID) const;
  // The same for all requests for tokens of this unit or tower.
  int32_t UnconfirmedDonationsOf(const std::string& a_tokenResourceID) const;
  void CSRDismissTokenRequest();
  static bool IsTokenRequestMessage(const std::string& a_msg);
  static bool IsTokenRequestMessage(const Chat::Message& a_msg);
  static std::string GetTokenRequestIDFromMessage(const Chat::Message& a_msg);

  // --- Members and scores (GuildMembers.cpp) ---
  // The callback gets null if the request fails.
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
  void OnCommandRefused(const GuildError& a_error) override;

 private:
  struct DonateQueueEntry {
    GUID m_requestID;
    int32_t m_amount = 0;
    Donated m_successHandler;
    Failed m_errorHandler;
  };
  using Donations = std::vector<DonateQueueEntry>;
  // A request for the state of the guild, with the donations that were sent along.
  struct Update {
    std::string playerID;
    Ref<PlayerData> player;  // when the request was sent; data loaded later may already include the donations
    int32_t stateVersion;    // m_stateVersion when the request was sent
    bool getMembers;
    Donations donations;
  };

  Routine PeriodicUpdateCR();
  void Step();
  Ref<qorv::PlayerGuildData> SavedGuildData() const;  // from the player's data; null if no player is loaded
  void ForEachGuildData(const std::function<void(qorv::PlayerGuildData&)>& a_change) const;
  void OnPlayerGuildStateUpdated(const Response* a_reply, const Update& a_update);
  void ApplyGuildState(const Ref<UpdatePlayerGuidStateResponse>& a_state, const Update& a_update);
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
  std::map<GUID, int32_t> m_giftsUnderWay;  // number of tokens by request id
  TimerAbsolute m_tokenCheckTimer;
  TimerAbsolute m_guildCheckTimer;
  int32_t m_updatesRunning = 0;
  // Incremented when the guild or its safe becomes outdated. Responses to earlier requests are then ignored.
  int32_t m_stateVersion = 0;
  int32_t m_pauseCount = 0;
  bool m_waitingOnLeaveGuildResponse = false;
  bool m_isRemovalReported = false;  // by a mail; the next update shows whether the player has another guild
  std::optional<Members> m_playerGuildMembers;
  Ref<QorvGuildMemberInfo> m_playerGuildMemberInfo;
  Ref<GuildSafePackage> m_guildSafeInfo;
  Ref<qorv::PlayerGuildData> m_playerGuildData;
  Ref<qorv::PlayerGuildData> m_savedGuildData;  // the result of SavedGuildData in the previous frame
  std::string m_guildServiceURL;
  bool m_hasDisplayedUpdateGuildErrorThisSession = false;
};

}  // namespace qorv
