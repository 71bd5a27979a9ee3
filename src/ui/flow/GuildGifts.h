// News of the player's guild for those who wait for it, and the tokens that guild mates have given. Screens::Gifts()
// finds it.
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

  static Event<> del_ReceivedTokenRequestUpdate;  // after each look at the player's own request

  using GuildHandler = std::function<void(QorvGuildInfo*)>;  // none without a guild
  void UpdateGuildInfo(GuildHandler a_callback);
  void ForgetGuild();  // of the account before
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
