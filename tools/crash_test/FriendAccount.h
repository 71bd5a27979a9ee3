// A friend and guild member who sends and receives gifts and tokens. He calls the server directly, without a client.
#pragma once

#include <string>
#include <vector>

#include "driver/servers/LocalServer.h"
#include "foundation/json/Json.h"
#include "tools/crash_test/Balances.h"
#include "tools/crash_test/PlayerAction.h"

namespace qorv {

class FriendAccount {
 public:
  FriendAccount(const LocalServer& a_server, const Balances& a_player);

  // Prepares what the player's action requires.
  void Prepare(PlayerAction a_action, int a_number);
  // Donates tokens to the player's request. Returns false if there is none yet.
  bool Donate(int a_amount) const;

 private:
  Json Platform(const std::string& a_call, const std::string& a_fields) const;
  Json Game(const std::string& a_call, const std::string& a_cid, const std::string& a_name = "",
            const Json& a_record = {}) const;

  const LocalServer& m_server;
  const std::string m_playerCid;
  const std::string m_player;
  std::string m_cid;
  std::string m_handle;
};

}  // namespace qorv
