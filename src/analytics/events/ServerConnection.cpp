#include "analytics/events/ServerConnection.h"

#include "analytics/events/Event.h"
#include "engine/net/Url.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "services/login/LoginIDs.h"

namespace qorv::Platform {

QORV_DESCRIBE(ServerConnection) {}

ServerConnection::ServerConnection(std::string a_serverAddress, std::string a_appID, std::string a_appVersion,
                                   PreferredNetwork a_preferredNetwork)
    : m_appID(std::move(a_appID)), m_appVersion(std::move(a_appVersion)), m_serverAddress(std::move(a_serverAddress)) {
  if (a_preferredNetwork != PreferredNetwork::UseDefault) m_preferredNetwork = a_preferredNetwork;
}

void ServerConnection::CheckStatus(OnlineStatusCallback a_callback) {
  Reachability::Check([self = Ref<ServerConnection>(this), callback = std::move(a_callback)](ReachabilityStatus a_now) {
    self->SetStatus(a_now);
    if (callback) callback();
  });
  Reachability::AddStatusChanged(this, [this](ReachabilityStatus a_status) { SetStatus(a_status); });
}

void ServerConnection::SetStatus(ReachabilityStatus a_status) {
  m_active = a_status == ReachabilityStatus::WiFi_Full ||
             (a_status == ReachabilityStatus::Mobile_Full && m_preferredNetwork != PreferredNetwork::WiFiOnly);
}

Ref<QVWWW::Request> ServerConnection::CreateRequest(const std::vector<Event>& a_batch) {
  Json events = Json::Array();
  for (const Event& event : a_batch) {
    events.Add(Json::Object({{"timestamp", event.m_timeStamp},
                             {"clientSequence", event.m_sequenceId},
                             {"eventType", event.m_formatType},
                             {"eventData", event.m_jsonData}}));
  }
  WebForm form;
  form.Add("data", Json::Object({{"events", std::move(events)}}).ToText());
  return CreateRequest("logFlexEventBatch", std::move(form));
}

Ref<QVWWW::Request> ServerConnection::CreateRequest(const std::string& a_command, WebForm a_form) {
  if (!QVWWW::HasInstance() && QVWWW::ShuttingDown()) {
    m_active = false;
    return nullptr;
  }
  const std::string account = LoginIDs::CID();
  a_form.Add("cid", account);
  a_form.Add("appId", m_appID);
  a_form.Add("appVersion", m_appVersion);
  std::string query;
  const auto add = [&query](const char* a_name, const std::string& a_value) {
    if (!a_value.empty()) query += (query.empty() ? "?" : "&") + std::string(a_name) + "=" + EscapeUrl(a_value);
  };
  add("supportId", LoginIDs::SupportID());
  add("region", OS::GetCountryCodeFromSettings());
  QVWWWOptions options;
  options.preferredNetwork = m_preferredNetwork;
  return QVWWW::RequestContentsWithTransaction(m_serverAddress + a_command + query, account, std::move(a_form),
                                               std::move(options));
}

bool ServerConnection::HandleResponse(const QVWWW::Request& a_request) {
  m_active = a_request.Status() == QVWWW::Status::Success && a_request.json().IsObject();
  return m_active && QVWWW::IsAccepted(a_request.json());
}

}  // namespace qorv::Platform
