// The way to the logging service: whether it can be reached, and the request that carries events there. Once a request
// has failed it counts as out of reach until the device's connection changes.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/QVWWW.h"

namespace qorv::Platform {

struct Event;

class ServerConnection final : public Object {
  QORV_TYPE(ServerConnection, Object)
 public:
  using OnlineStatusCallback = std::function<void()>;

  ServerConnection(std::string a_serverAddress, std::string a_appID, std::string a_appVersion,
                   PreferredNetwork a_preferredNetwork);

  bool IsActive() const { return m_active; }
  // Once it is known for the first time; from then on it follows every change.
  void CheckStatus(OnlineStatusCallback a_callback);

  // None once the program ends.
  Ref<QVWWW::Request> CreateRequest(const std::vector<Event>& a_batch);
  Ref<QVWWW::Request> CreateRequest(const std::string& a_command, WebForm a_form);
  // Whether the service has accepted what was sent. A refusal is an answer, too: it stays active.
  bool HandleResponse(const QVWWW::Request& a_request);

 private:
  void SetStatus(ReachabilityStatus a_status);

  bool m_active = false;
  PreferredNetwork m_preferredNetwork = PreferredNetwork::Any;
  std::string m_appID;
  std::string m_appVersion;
  std::string m_serverAddress;
};

}  // namespace qorv::Platform
