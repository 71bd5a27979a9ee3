#include "net/QVServiceClient.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>

#include "engine/net/Url.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/ClientVersionCheck.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/JsonTypeAbstractorClient.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ErrorCodes) {
  QORV_MEMBERS(ErrorCodes, OK, JSONEncodeFail, BatchSaveStartFail, BatchLoadStartFail, DataLoadFail, HandleIDError,
               POILoadFail, ExhaustUnknownID, ExhaustCannotReset, ExhaustPriceMismatch, ExhaustNotExhausted,
               InsufficientFunds, BadParameters, NotSupported, DeclareBattleFail, BattleUpdateFail, InvalidArmy,
               LeaderboardFetchFail, LootRollFail, CrystalFail, ActionBatchFail, InvalidSafeState,
               SafeUnlockPriceMismatch, UnlockingSafeAlready, VersionedSaveFailed, UnknownError, CostMessageError,
               UnknownSKU, InvalidPurchase, UnknownMail, CloseFriendSlotsFull, AlreadyCloseFriend, InvalidCFInvite,
               CloseFriendsDisabled, EventsDisabled);
}
QORV_DESCRIBE(QVServiceClient::ServiceResponse) {
  QORV_FIELDS(StatusCode, StatusMessage, Data);
}

// --- URLs ---

static std::string Append(std::string a_url, const std::string& a_str) {
  if (a_str.empty()) return a_url;
  if (!a_url.ends_with('/')) a_url += '/';
  return a_url + a_str;
}

std::string QVServiceClient::GetServiceBaseURL(bool a_internal) {
  const ClientConfig* config = ClientConfig::Instance();
  if (!config || !config->IsInitialized()) return "";
  std::string url = config->Get("ServiceURL");
  if (const std::string own = a_internal ? config->Get("ServiceCSR") : ""; !own.empty()) url = own;
  if (a_internal) url = Append(url, "internal");
  if (url.empty()) return "";
  return Append(Append(url, config->Get("ServiceName")), config->Get("ServiceVersion"));
}
std::string QVServiceClient::GetServiceURL(const std::string& a_service, const std::string& a_resource,
                                           const std::string& a_version) {
  return a_service.empty() ? "" : Append(Append(a_service, a_version), a_resource);
}

// --- Requests ---

static constexpr int32_t c_mostDoublings = 3;
static int32_t s_timeoutBackoff = 0;  // the timeout of requests with a token is doubled this many times

void QVServiceClient::ResetTimeout() {
  s_timeoutBackoff = 0;
}

// Ids of abandoned requests that have not been reported to the server yet. Only the latest ones are kept.
static std::vector<std::string>& AbandonedRequests() {
  static auto& s_ids = *new std::vector<std::string>;
  return s_ids;
}

void QVServiceClient::AddAbandonedRequest(const std::string& a_requestID) {
  constexpr size_t c_most = 50;
  std::vector<std::string>& ids = AbandonedRequests();
  if (ids.size() == c_most) ids.erase(ids.begin());
  ids.push_back(a_requestID);
}

// Adds plain values as text and all others as JSON. Null values are omitted.
WebForm QVServiceClient::Encode(const Form& a_form) {
  WebForm form;
  for (const auto& [name, value] : a_form) {
    if (value.IsNone()) continue;
    const bool isPlain = value.Type().Kind() < TypeKind::Class;
    form.Add(name, isPlain ? value.ToText() : ToJson(value));
  }
  return form;
}

static Ref<QVWWW::Request> BuildBaseRequest(const std::string& a_relativeServiceURL, WebForm a_form, bool a_useToken,
                                            bool a_internal) {
  const std::string base = QVServiceClient::GetServiceBaseURL(a_internal);
  if (a_relativeServiceURL.empty() || base.empty() || !QVWWW::Instance()) return nullptr;
  const std::optional<Url> url = Url::Parse(Append(base, a_relativeServiceURL));
  if (!url) return nullptr;
  const LoginIDsPort& ids = LoginIDsPort::Get();
  if (!ids.CID().empty()) {
    a_form.Add("ContactID", ids.CID());
    a_form.Add("ProfileID", ids.PID());
  }
  a_form.Add("AppID", ClientConfig::Get().Get("AppID"));
  a_form.Add("AppVersion", ClientConfig::Get().Get("AppVersion"));
  if (!a_useToken) return QVWWW::RequestContents(url->Text(), std::move(a_form));
  QVWWWOptions options;
  options.timeout = static_cast<float>(QVWWW::Instance()->Timeout() * std::pow(2.0, s_timeoutBackoff));
  return QVWWW::RequestContentsWithTransaction(url->Text(), ids.CID(), std::move(a_form), std::move(options));
}

static Ref<QVServiceClient::ServiceResponse> TryParse(const Json& a_json) {
  const std::optional<int32_t> status = a_json["status"].AsInt();
  if (!status || !a_json.Find("statusMessage")) return nullptr;
  const Json& result = a_json["result"];
  std::optional<std::string> data;
  // Numbers and booleans are not sent as text.
  if (!result.IsNull()) data = result.IsText() ? result.AsText() : result.ToText();
  const auto response = New<QVServiceClient::ServiceResponse>(*status, std::move(data));
  response->StatusMessage = a_json["statusMessage"].AsText().value_or("");
  return response;
}

Routine QVServiceClient::ReadyCheck(Ref<ServiceRequest> a_request) {
  const int32_t account = Account::Number();
  const std::vector<std::string> abandoned = AbandonedRequests();
  if (!abandoned.empty()) a_request->m_form.Add("GivenUp", fmt::format("{}", fmt::join(abandoned, ",")));
  for (const bool useToken : {false, true}) {
    const Ref<QVWWW::Request> web =
        BuildBaseRequest(a_request->m_url, a_request->m_form, useToken, a_request->m_internal);
    if (!web) break;
    co_await web;
    if (useToken) {
      const bool hasTimedOut = web->Status() == QVWWW::Status::TimedOut;
      s_timeoutBackoff = std::clamp(s_timeoutBackoff + (hasTimedOut ? 1 : -1), 0, c_mostDoublings);
    }
    const Ref<ServiceResponse> response = TryParse(web->json());
    if (!response || response->StatusCode != TOKEN_REQUIRED) {
      a_request->Response = response;
      if (response)
        std::erase_if(AbandonedRequests(), [&](const auto& a_id) { return std::ranges::count(abandoned, a_id) > 0; });
      break;
    }
    if (Account::HasChangedSince(account)) break;  // the token would belong to the other account
  }
  a_request->isDone = true;
}

Ref<QVServiceClient::ServiceRequest> QVServiceClient::Start(const std::string& a_relativeServiceURL, Form a_form,
                                                            bool a_internal) {
  const std::string base = GetServiceBaseURL(a_internal);
  if (a_relativeServiceURL.empty() || base.empty() || !Url::Parse(Append(base, a_relativeServiceURL))) return nullptr;
  const auto request = New<ServiceRequest>();
  request->m_url = a_relativeServiceURL;
  request->m_form = Encode(a_form);
  request->m_internal = a_internal;
  Runnable::Run(ReadyCheck(request), "ServiceRequestReadyCheck");
  return request;
}

static Routine ReportCR(Ref<QVServiceClient::ServiceRequest> a_request, QVServiceClient::Callback a_onDone) {
  const int32_t account = Account::Number();
  co_await a_request;
  if (a_onDone) a_onDone(Account::HasChangedSince(account) ? nullptr : a_request->Response.Get());
}
bool QVServiceClient::Start(const std::string& a_relativeServiceURL, Form a_form, bool a_internal, Callback a_onDone,
                            const std::string& a_name) {
  const Ref<ServiceRequest> request = Start(a_relativeServiceURL, std::move(a_form), a_internal);
  if (request) Runnable::Run(ReportCR(request, std::move(a_onDone)), a_name);
  return request != nullptr;
}

Ref<QVServiceClient::ServiceRequest> QVServiceClient::Request(const std::string& a_relativeServiceURL, Form a_form) {
  return Start(a_relativeServiceURL, std::move(a_form), false);
}
Ref<QVServiceClient::ServiceRequest> QVServiceClient::RequestInternal(const std::string& a_relativeServiceURL,
                                                                      Form a_form) {
  return Start(a_relativeServiceURL, std::move(a_form), true);
}
bool QVServiceClient::Request(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone) {
  return Start(a_relativeServiceURL, std::move(a_form), false, std::move(a_onDone), "ServiceRequestCheck");
}
bool QVServiceClient::RequestInternal(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone) {
  return Start(a_relativeServiceURL, std::move(a_form), true, std::move(a_onDone), "ServiceRequestInternalCheck");
}

bool ClientAPI::IsValid(const QVServiceClient::ServiceResponse* a_response) {
  if (a_response && a_response->StatusCode == QVServiceClient::OUT_OF_DATE) New<ClientVersionCheck>()->Run();
  return a_response && a_response->StatusCode == QVServiceClient::OK;
}

// --- Responses and serialization ---

Json QVServiceClient::ServiceResponse::Json() const {
  try {
    qorv::Json json = qorv::Json::Parse(Data.value_or(""));
    if (json.IsObject()) return json;
  } catch (const JsonError&) {
  }
  return {};
}

std::vector<Value> QVServiceClient::ServiceResponse::GetEach() const {
  std::vector<Value> entries;
  try {
    const qorv::Json list = qorv::Json::Parse(Data.value_or(""));
    for (const qorv::Json& item : list.Items()) {
      Value& entry = entries.emplace_back();
      Guarded(this, "reading an entry of a response",
              [&] { JsonRecords::Read(item, TypeOf<Value>(), &entry, SerializerSettings()); });
    }
  } catch (const JsonError&) {
  }
  return entries;
}

const JsonOptions& QVServiceClient::SerializerSettings() {
  static const JsonOptions settings{.tags = JsonTypeTags::WhereNeeded,
                                    .findType = &JsonTypeAbstractorClient::BindToType};
  return settings;
}

std::string QVServiceClient::ToJson(const Value& a_obj) {
  // The server expects a fixed class for the outermost object. Only nested objects may need a type name.
  if (a_obj.IsObject()) return qorv::ToJson(Ref<Object>(a_obj.GetObject()), SerializerSettings()).ToText();
  return JsonRecords::Write(a_obj.Type(), a_obj.Data(), SerializerSettings()).ToText();
}

bool QVServiceClient::ServiceResponse::Read(const TypeInfo& a_type, void* a_result) const {
  if (!Data || Data->empty()) return false;
  try {
    JsonRecords::Read(Json::Parse(*Data), a_type, a_result, SerializerSettings());
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

std::optional<ErrorCodes> QVServiceClient::ServiceResponse::Error() const {
  int32_t number = 0;
  ErrorCodes code{};
  if (!Data) return std::nullopt;
  if (TryParse(*Data, number)) return static_cast<ErrorCodes>(number);
  if (Enum<ErrorCodes>::TryParse(*Data, code)) return code;
  return std::nullopt;
}

}  // namespace qorv
