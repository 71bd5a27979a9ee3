// A second device that is signed in to the player's town. Sends its requests directly to the server, without a client.
#pragma once

#include <string>

#include "driver/servers/LocalServer.h"
#include "foundation/Ref.h"

namespace qorv {

class OtherDevice {
 public:
  explicit OtherDevice(const LocalServer& a_server);  // the player must be signed in

  // Both kinds of calls must succeed. `a_fields` begin with '&'.
  void Platform(const std::string& a_call, const std::string& a_fields) const;
  void Game(const std::string& a_call, const char* a_field, const Json& a_message) const;
  void Game(const std::string& a_call, const char* a_field, const Ref<Object>& a_message) const;

 private:
  const LocalServer& m_server;
  const std::string m_cid;
};

}  // namespace qorv
