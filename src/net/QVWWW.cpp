// Queues, settings and plain requests of QVWWW.
#include "net/QVWWW.h"

#include <algorithm>

#include "foundation/logging/Guarded.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Enum.h"
#include "net/ClientVersionCheck.h"
#include "platform/ports/SettingsPort.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(QVWWW) {}
QORV_DESCRIBE_ENUM(PreferredNetwork) {
  QORV_MEMBERS(PreferredNetwork, Any, WiFiOnly, UseDefault);
}
QORV_DESCRIBE_ENUM(QVWWW::Status) {
  type.In<QVWWW>();
  QORV_MEMBERS(QVWWW::Status, Initialized, Queued, InProgress, Validating, UnknownError, Invalid, QueueFull,
               Unavailable, NoConnection, UnableToRetrieveToken, InvalidToken, CRCMismatch, Stalled,
               TransactionCanceled, DeviceBanned, OutOfDate, Success, NotModified, BadRequest, Unauthorized,
               PaymentRequired, Forbidden, NotFound, MethodNotAllowed, NotAcceptable, ProxyAuthenticationRequired,
               TimedOut, Conflict, Gone, LengthRequired, PreconditionFailed, RequestEntityTooLarge, RequestURITooLong,
               UnsupportedMediaType, RequestedRangeNotSatisfiable, ExpectationFailed, InternalServerError,
               NotImplemented, BadGateway, ServiceUnavailable, GatewayTimeout, HTTPVersionNotSupported,
               NetworkAuthenticationRequired);
}

Event<> QVWWW::InvalidTokenEvent;
Event<> QVWWW::DeviceBannedEvent;
Event<> QVWWW::ClientOutOfDateEvent;
Event<> QVWWW::DataOutOfDateEvent;
Event<> QVWWW::PlayerDataOutOfDateEvent;

void QVWWW::RaiseGuarded(const Event<>& a_event) {
  Guarded(nullptr, "a listener of a QVWWW event", [&] { a_event.Raise(); });
}

// --- Requests ---

Ref<QVWWW::Request> QVWWW::SendRequest(Ref<Request> a_request, QVWWWOptions a_options) {
  QVWWW* layer = Instance();
  if (!layer) {  // the program is shutting down
    a_request->m_status = Status::Invalid;
    return a_request;
  }
  if (a_options.timeout < 0) a_options.timeout = layer->m_timeout;
  if (a_options.preferredNetwork == PreferredNetwork::UseDefault) a_options.preferredNetwork = layer->m_network;
  a_request->m_options = std::move(a_options);
  if (const auto* names = Runnable::GetExecutingRunnables()) a_request->m_parentRunnables = *names;
  a_request->SetStatus(Status::Queued);
  layer->DispatchRequest(a_request);
  return a_request;
}

Ref<QVWWW::Request> QVWWW::RequestContents(const std::string& a_url, std::optional<WebForm> a_postData,
                                           QVWWWOptions a_options) {
  return SendRequest(New<Request>(a_url, std::move(a_postData)), std::move(a_options));
}
Ref<QVWWW::Request> QVWWW::RequestContentsFromCache(const std::string& a_url, int32_t a_version, uint32_t a_crc,
                                                    QVWWWOptions a_options) {
  const auto request = New<Request>(a_url);
  request->m_version = a_version;
  request->m_crc = a_crc;
  return SendRequest(request, std::move(a_options));
}

void QVWWW::DispatchRequest(Ref<Request> a_request) {
  if (a_request->Transactional()) {
    MoveToTransactionQueue(std::move(a_request));
  } else {
    Start(SendRequestCR(std::move(a_request)));
  }
}

bool QVWWW::CheckConnection(Request& a_request) {
  const ReachabilityStatus status = Reachability::CurrentStatus();
  if (a_request.m_options.preferredNetwork == PreferredNetwork::WiFiOnly && status == ReachabilityStatus::Mobile_Full) {
    a_request.SetStatus(Status::Unavailable);
    return false;
  }
  if (!IsFullConnection(status)) a_request.SetStatus(Status::NoConnection);
  return IsFullConnection(status);
}

void QVWWW::WaitForConnection(Request& a_request) {
  if (!a_request.m_options.sendOnConnection) return;
  if (a_request.m_status != Status::Unavailable && a_request.m_status != Status::NoConnection) return;
  a_request.SetStatus(Status::Queued);
  m_connectionQueue.emplace_back(&a_request);
}

Routine QVWWW::SendRequestCR(Ref<Request> a_request) {
  co_await While([this] { return m_waitFirstCheck; });
  if (a_request->IsCached() || a_request->LocalRequest() || CheckConnection(*a_request)) {
    co_await Through(Request::Send(a_request, ""));
    if (a_request->m_status == Status::Validating) {
      if (HeadersContainJson(a_request->responseHeaders())) StoreBackoff(*a_request);
      a_request->SetStatus(Status::Success);
    }
  }
  WaitForConnection(*a_request);
}

// --- Connection, frames and settings ---

void QVWWW::OnCreateInstance() {
  RefreshSettings();
  const auto changed = [this](ReachabilityStatus a_status) { ServiceChanged(a_status); };
  Reachability::AddStatusChanged(this, changed);
  Reachability::Check([layer = Ref<QVWWW>(this)](ReachabilityStatus a_status) {
    if (layer) layer->ServiceChanged(a_status);
  });
}

void QVWWW::ServiceChanged(ReachabilityStatus a_status) {
  m_waitFirstCheck = false;
  if (!IsFullConnection(a_status)) return;
  std::deque<Ref<Request>> waiting;
  for (Ref<Request>& request : m_connectionQueue) {
    const bool needsWiFi = request->m_options.preferredNetwork == PreferredNetwork::WiFiOnly;
    (needsWiFi && a_status == ReachabilityStatus::Mobile_Full ? waiting : m_requestQueue).push_back(std::move(request));
  }
  m_connectionQueue = std::move(waiting);
}

void QVWWW::OnFrame() {
  while (!m_requestQueue.empty()) {
    const Ref<Request> request = std::move(m_requestQueue.front());
    m_requestQueue.pop_front();
    DispatchRequest(request);
  }
}

void QVWWW::OnPaused(bool a_isPaused) {
  m_appIsPaused = a_isPaused;
  m_appWasResumed = !a_isPaused;
}

template <class T>
static T Setting(const std::string& a_name) {
  T value{};
  const std::string text = SettingsPort::Item("QVWWW." + a_name);
  if constexpr (std::is_enum_v<T>) {
    Enum<T>::TryParse(text, value);
  } else {
    TryParse(text, value);
  }
  return value;
}
void QVWWW::RefreshSettings() {
  m_timeout = Setting<float>("Timeout");
  m_network = Setting<PreferredNetwork>("Network");
  m_queueDepth = Setting<int32_t>("QueueDepth");
  m_queueHardLimited = Setting<bool>("QueueHardLimited");
}

// --- Backoff of recurring requests ---

std::optional<QVWWW::Backoff> QVWWW::Backoff::FromJson(const Json& a_response) {
  Backoff advice;
  int32_t milliseconds = 0;
  if (TryParse(a_response["pollingTime"].AsText().value_or(""), milliseconds) && milliseconds > 0) {
    advice.m_pollingTimeOverrideMS = milliseconds;
  }
  const std::string overloaded = a_response["backOffOverloaded"].AsText().value_or("");
  bool isOverloaded = false;
  if (!overloaded.empty()) advice.m_backoffOverloaded = TryParse(overloaded, isOverloaded) && isOverloaded;
  if (!advice.m_pollingTimeOverrideMS && !advice.m_backoffOverloaded) return std::nullopt;
  return advice;
}

void QVWWW::StoreBackoff(const Request& a_request) {
  for (const std::string& name : a_request.m_parentRunnables) {
    const auto known = m_backoffInformation.find(name);
    if (known != m_backoffInformation.end()) known->second = Backoff::FromJson(a_request.json());
  }
}
void QVWWW::TrackRecurringRequest(const std::string& a_requestName) {
  if (Instance()) Instance()->m_backoffInformation.try_emplace(a_requestName);
}
void QVWWW::RemoveRecurringRequest(const std::string& a_requestName) {
  if (HasInstance()) Instance()->m_backoffInformation.erase(a_requestName);
}
std::optional<QVWWW::Backoff> QVWWW::RecurringRequestStatus(const std::string& a_requestName) {
  if (!HasInstance()) return std::nullopt;
  const auto known = Instance()->m_backoffInformation.find(a_requestName);
  return known == Instance()->m_backoffInformation.end() ? std::nullopt : known->second;
}

bool QVWWW::IsAccepted(const Json& a_reply) {
  return a_reply.IsObject() && (a_reply["status"].IsNull() || a_reply["status"].AsInt() == 0);
}

bool QVWWW::HeadersContainJson(const WebHeaders& a_headers) {
  const auto type = a_headers.find("CONTENT-TYPE");
  return type != a_headers.end() && String_Extension::Contains(type->second, "application/json", true);
}

// --- Client version ---

void QVWWW::CheckClientVersion(bool a_notifyOnClientOutOfDate, bool a_notifyOnDataOutOfDate,
                               std::function<void()> a_onClientOutOfDate, std::function<void()> a_onDataOutOfDate) {
  Runnable::Run(CheckClientVersionCR(a_notifyOnClientOutOfDate, a_notifyOnDataOutOfDate, std::move(a_onClientOutOfDate),
                                     std::move(a_onDataOutOfDate)),
                "CheckClientVersionWWW");
}
Routine QVWWW::CheckClientVersionCR(bool a_notifyOnClientOutOfDate, bool a_notifyOnDataOutOfDate,
                                    std::function<void()> a_onClientOutOfDate,
                                    std::function<void()> a_onDataOutOfDate) {
  const auto check = New<ClientVersionCheck>();
  check->Run();
  co_await While([&] { return !check->IsDone(); });
  if (!check->IsSuccessful()) co_return;
  if (check->ClientOutOfDate()) {
    if (a_notifyOnClientOutOfDate) RaiseGuarded(ClientOutOfDateEvent);
    if (a_onClientOutOfDate) a_onClientOutOfDate();
  } else if (ClientVersionCheck::CheckForDataOutOfDate && check->DataOutOfDate()) {
    if (a_notifyOnDataOutOfDate) RaiseGuarded(DataOutOfDateEvent);
    if (a_onDataOutOfDate) a_onDataOutOfDate();
  }
}

}  // namespace qorv
