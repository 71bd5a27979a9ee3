// QVWWW::Request: sends a request, detects timeouts and stalls, and maps the result to a status.
#include <algorithm>
#include <array>

#include "engine/content/Bundle.h"
#include "engine/net/DownloadCache.h"
#include "engine/net/Url.h"
#include "engine/sound/SoundClip.h"
#include "engine/view/Texture.h"
#include "foundation/patterns/Pattern.h"
#include "foundation/text/Fill.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/Connectivity.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"

namespace qorv {

using Request = QVWWW::Request;

QORV_DESCRIBE(QVWWW::Request) {
  type.In<QVWWW>();
}

Request::Request(std::string a_url, std::optional<WebForm> a_data)
    : m_url(std::move(a_url)), m_originalData(std::move(a_data)) {}
Request::~Request() = default;

bool Request::LocalRequest() const {
  return m_url.starts_with("file://") || m_url.starts_with("jar:file://");
}
bool Request::IsCached() const {
  return m_version != 0 && DownloadCache::Contains(m_url, m_version);
}

void Request::SetStatus(QVWWW::Status a_status) {
  if (a_status == QVWWW::Status::Queued) Dispose();
  m_status = a_status;
  Connectivity::Get().TrackWWWRequest(*this);
}
void Request::Dispose() {
  m_engineRequest = nullptr;
  m_json.reset();
}

// --- Response ---

const WebRequest* Request::Reply() const {
  return m_engineRequest && m_engineRequest->Done() ? m_engineRequest.Get() : nullptr;
}
const WebHeaders& Request::responseHeaders() const {
  static const WebHeaders none;
  return Reply() ? Reply()->Headers() : none;
}
const std::string& Request::bytes() const {
  static const std::string none;
  return Reply() ? Reply()->Bytes() : none;
}
const std::string& Request::error() const {
  static const std::string none;
  return Reply() ? Reply()->Error() : none;
}
std::string Request::text() const {
  const bool isGood = m_status == QVWWW::Status::Validating || m_status == QVWWW::Status::Success;
  return Reply() && isGood ? std::string(Reply()->Text()) : "";
}
const Json& Request::json() const {
  static const Json none;
  if (!m_json && QVWWW::HeadersContainJson(responseHeaders())) {
    const std::string body = text();
    if (body.empty()) return none;
    try {
      m_json = Json::Parse(body);
    } catch (const JsonError&) {
      return none;
    }
  }
  return m_json && m_json->IsObject() ? *m_json : none;
}
Ref<Texture> Request::texture() const {
  return Reply() ? Reply()->AsPicture() : nullptr;
}
Ref<Bundle> Request::assetBundle() const {
  return Reply() ? Reply()->AsBundle() : nullptr;
}
Ref<SoundClip> Request::audioClip() const {
  return Reply() ? Reply()->AsSound() : nullptr;
}
int64_t Request::bytesDownloaded() const {
  return m_engineRequest ? m_engineRequest->Received() : 0;
}
float Request::progress() const {
  return m_engineRequest ? m_engineRequest->Progress() : 0;
}

// Tokens appear in URLs ("token=…") and in responses ("token":"…").
std::string Request::WithoutTokens(std::string a_text) {
  static const Pattern c_token(R"((token=|"token"\s*:\s*")([^&"]+))", Pattern::IgnoreCase);
  size_t from = 0;
  while (const auto found = c_token.Find(a_text, from)) {
    const size_t start = found->start + found->groups[1].size();
    a_text.replace(start, found->groups[2].size(), "***");
    from = start + 3;
  }
  return a_text;
}
std::string Request::ToString() const {
  return Fill("QVWWW Request - URL[{0}] Status[{1}] Error[{2}] IsDone[{3}] LocalRequest[{4}] IsCached[{5}] Text[{6}]",
              WithoutTokens(m_url), Value(m_status).ToText(), error(), isDone(), LocalRequest(), IsCached(),
              WithoutTokens(text()));
}

// --- Sending ---

static std::string UserAgent() {
  static std::string s_agent;
  if (s_agent.empty() && ClientConfig::Get().IsInitialized()) {
    const ClientConfig& config = ClientConfig::Get();
    const std::string version = OS::GetVersion();
    const std::string device = OS::GetDeviceName();
    s_agent = Fill("QV {0} {1}; {2} {3}; {4}", config.Get("AppID"), config.Get("AppVersion"), OS::GetStoreName(),
                   version.empty() ? "failedDeviceVersion" : version, device.empty() ? "failedDeviceName" : device);
  }
  return s_agent;
}

static Ref<WebRequest> Start(const std::string& a_url, const std::optional<WebForm>& a_form, WebHeaders a_headers) {
  return a_form ? WebRequest::Post(a_url, *a_form, std::move(a_headers)) : WebRequest::Get(a_url, std::move(a_headers));
}

Routine Request::Send(Ref<Request> a_self, std::string a_token) {
  Request& self = *a_self;
  std::string url = self.m_url;
  std::optional<WebForm> form = self.m_originalData;
  if (!a_token.empty()) {
    if (form) {
      form->Add("token", a_token);
    } else {
      url += (url.find('?') == std::string::npos ? "?token=" : "&token=") + EscapeUrl(a_token);
    }
  }
  WebHeaders headers = self.m_options.headers;
  const std::string agent = UserAgent();
  if (!agent.empty()) headers.try_emplace("User-Agent", agent);

  StallDetection* stall = self.m_options.stallDetection.Get();
  if (stall && stall->Type == StallDetectionType::Size && stall->DownloadSize == 0 && !self.IsCached()) {
    co_await Through(self.ProbeSize(headers, form));
  }
  self.m_json.reset();
  if (Reachability::AlwaysOffline()) {
    self.m_engineRequest = nullptr;
    self.m_status = Status::NoConnection;
    co_return;
  }
  self.m_status = Status::InProgress;
  bool isCached = self.IsCached();
  self.m_engineRequest = self.m_version != 0 ? DownloadCache::Fetch(url, self.m_version, self.m_crc)
                                             : qorv::Start(url, form, std::move(headers));
  EventToken listener;
  if (self.m_options.networkChange) {
    listener = Reachability::AddStatusChanged(a_self.Get(), self.m_options.networkChange);
  }
  const double start = Clock::Real();
  self.m_lastCheck = start;
  self.m_isMonitored = false;
  self.m_lastAmount = 0;
  bool hasStalled = false, hasTimedOut = false;
  while (self.m_engineRequest && !self.m_engineRequest->Done() && !hasStalled && !hasTimedOut) {
    co_await NextFrame();
    const double now = Clock::Real();
    if (stall) {
      isCached = isCached && self.IsCached();  // a damaged cached file is deleted and downloaded again
      hasStalled = !isCached && self.CheckStall(now);
    } else {
      hasTimedOut = self.m_options.timeout > 0 && now - start > self.m_options.timeout;
    }
  }
  if (listener) Reachability::RemoveStatusChanged(listener);

  if (!self.m_engineRequest) {  // Dispose was called
    self.m_status = Status::NoConnection;
  } else if (self.m_engineRequest->Done()) {
    self.ReadStatus();
  } else {
    self.m_status = hasStalled ? Status::Stalled : Status::TimedOut;
    self.m_engineRequest = nullptr;
  }
  if (self.m_status == Status::Validating && self.json()["status"].AsInt() == DEVICE_BANNED) {
    self.m_status = Status::DeviceBanned;
    QVWWW::RaiseGuarded(DeviceBannedEvent);
  }
}

// Requests two bytes to get the total size from the response headers. Gives up after two seconds.
Routine Request::ProbeSize(const WebHeaders& a_headers, const std::optional<WebForm>& a_form) {
  static const Pattern c_range("bytes [0-9]*-[0-9]*/([0-9]*)");
  StallDetection& stall = *m_options.stallDetection;
  if (LocalRequest()) {
    stall.DownloadSize = static_cast<uint32_t>(OS::GetFileSize(m_url));
    co_return;
  }
  if (Reachability::AlwaysOffline()) co_return;
  WebHeaders headers = a_headers;
  headers["Range"] = "bytes=1-2";
  const Ref<WebRequest> probe = qorv::Start(m_url, a_form, std::move(headers));
  const double start = Clock::Real();
  while (!probe->Done() && Clock::Real() - start <= 2) co_await NextFrame();
  if (!probe->Done()) co_return;
  const auto range = probe->Headers().find("CONTENT-RANGE");
  if (range == probe->Headers().end()) co_return;
  const auto found = c_range.Find(range->second);
  uint32_t size = 0;
  if (found && TryParse(found->groups[1], size)) stall.DownloadSize = size;
}

// Compares received bytes if the total size is known, or if the progress stays 0 because the server sends no length.
// Otherwise compares the progress.
bool Request::CheckStall(double a_now) {
  const StallDetection& stall = *m_options.stallDetection;
  if (!m_isMonitored) {
    m_isMonitored = a_now - m_lastCheck > 3;
    if (m_isMonitored) m_lastCheck = a_now;
    return false;
  }
  const bool byBytes =
      (stall.Type == StallDetectionType::Size && stall.DownloadSize != 0) || m_engineRequest->Progress() <= 0;
  const Rate& minimum = byBytes ? stall.MinimumByteRate : stall.MinimumProgressRate;
  if (a_now - m_lastCheck <= minimum.Time) return false;
  m_lastCheck = a_now;
  const auto amount = static_cast<uint32_t>(byBytes ? static_cast<double>(m_engineRequest->Received())
                                                    : double{m_engineRequest->Progress()} * 100);
  const bool hasStalled = amount - m_lastAmount < minimum.Amount;
  m_lastAmount = amount;
  return hasStalled;
}

void Request::ReadStatus() {
  static const Pattern c_line(R"(HTTP/[0-9]*(?:\.[0-9]*)?\s([0-9]+))");
  const auto line = responseHeaders().find("STATUS");
  int32_t code = 200;
  if (line != responseHeaders().end()) {
    const auto found = c_line.Find(line->second);
    if (found) TryParse(found->groups[1], code);
  }
  if (code >= 400 || code == static_cast<int32_t>(Status::NotModified)) {
    m_status = static_cast<QVWWW::Status>(code);
  } else {
    CheckHTTPStatus(code);
  }
}

void Request::CheckHTTPStatus(int32_t a_httpCode) {
  static constexpr std::array<std::pair<std::string_view, QVWWW::Status>, 11> c_errors{{
      {"Could not resolve host", QVWWW::Status::NotFound},
      {"Couldn't resolve host name", QVWWW::Status::NotFound},
      {"couldn't connect to host", QVWWW::Status::NotFound},
      {"failed to connect to", QVWWW::Status::NotFound},
      {"FileNotFoundException", QVWWW::Status::NotFound},
      {"UnknownHostException", QVWWW::Status::NotFound},
      {"CRC Mismatch", QVWWW::Status::CRCMismatch},
      {"appears to be offline", QVWWW::Status::NoConnection},
      {"ProtocolException", QVWWW::Status::NoConnection},
      {"connection was lost", QVWWW::Status::NoConnection},
      {"", QVWWW::Status::Validating},  // all other errors
  }};
  m_status = a_httpCode < 400 ? QVWWW::Status::Validating : QVWWW::Status::UnknownError;
  if (error().empty()) return;
  const auto found = std::ranges::find_if(
      c_errors, [this](const auto& a_error) { return error().find(a_error.first) != std::string::npos; });
  if (!found->first.empty()) {
    m_status = found->second;
  } else if (!responseHeaders().contains("STATUS")) {
    m_status = QVWWW::Status::UnknownError;  // there was no response
  }
}

}  // namespace qorv
