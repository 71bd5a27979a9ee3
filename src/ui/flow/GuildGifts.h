// Part of QorvUICentralizer: passes updated guild info to callers that wait for it, and adds the tokens donated by
// guild members. Access it with Screens::Gifts().
#pragma once

#include <functional>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class Component;
class QorvGuildInfo;
class Routine;
class TokenDonation;
class TokenRequest;

class GuildGifts {
 public:
  explicit GuildGifts(Component* a_flow) : m_flow(*a_flow) {}

  static Event<> del_ReceivedTokenRequestUpdate;  // raised after each check of the player's own token requests

  using GuildHandler = std::function<void(QorvGuildInfo*)>;  // null if the player has no guild
  void UpdateGuildInfo(GuildHandler a_callback);
  void ForgetGuild();  // called before the account changes
  void OnGuildInfoRetrieved();
  void CheckForMyTokenRequest();
  void CheckTokenDonationStatus();
  void CSRForceCheckGuildSafeStatus() {}
  static void OnNotMemberOfGuildChat();

 protected:
  void StopWaiting() { m_awaitingUpdatedGuildInfo.clear(); }

 private:
  bool IsNew(const TokenDonation& a_donation) const;
  Routine DisplayNewDonations(Ref<TokenRequest> a_request, DateTime a_since);

  Component& m_flow;
  DateTime m_lastDonationTimeSeen;
  std::vector<GuildHandler> m_awaitingUpdatedGuildInfo;
};

}  // namespace qorv
