// Creates requests to the logging service, and tracks whether it can be reached. After a failed request, it counts as
// unreachable until the network connection of the device changes.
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
  // Calls a_callback once, as soon as the status is known. From then on, the status follows all changes of the
  // connection.
  void CheckStatus(OnlineStatusCallback a_callback);

  // Returns null while the program is quitting.
  Ref<QVWWW::Request> CreateRequest(const std::vector<Event>& a_batch);
  Ref<QVWWW::Request> CreateRequest(const std::string& a_command, WebForm a_form);
  // Returns true if the service has accepted the events. If it has refused them, the connection remains active.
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
