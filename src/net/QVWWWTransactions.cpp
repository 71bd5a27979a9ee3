// Transactions of QVWWW. They run one at a time, each with the token from the previous response.
#include "engine/net/Url.h"
#include "foundation/Busy.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/ClientID.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"

namespace qorv {

static LogSubSystem& SubSys = LogSubSystem::Create("QVWWW", LogLevel::All);

// Allows LogNetworkReactor to upload log messages as transactions of the account.
static struct : TransactionPort {
  std::string ContactID() override { return LoginIDsPort::Get().CID(); }
  Ref<Request> RequestContentsWithTransaction(const std::string& a_url, const std::string& a_contactId,
                                              const WebForm& a_postData) override {
    return QVWWW::RequestContentsWithTransaction(a_url, a_contactId, a_postData);
  }
  const Installation installed{*this};
} s_transactions;

Ref<QVWWW::Request> QVWWW::RequestContentsWithTransaction(const std::string& a_url, const std::string& a_contactId,
                                                          std::optional<WebForm> a_postData, QVWWWOptions a_options) {
  const auto request = New<Request>(a_url, std::move(a_postData));
  request->m_contactID = a_contactId;
  if (a_contactId.empty()) {
    request->SetStatus(Status::Invalid);
    return request;
  }
  a_options.headers.try_emplace("Device-ID", DeviceID());
  return SendRequest(request, std::move(a_options));
}
Ref<QVWWW::Request> QVWWW::RequestLogin(const std::string& a_url, std::optional<WebForm> a_postData) {
  return RequestContentsWithTransaction(a_url, LOGIN_REQUEST, std::move(a_postData));
}

void QVWWW::ResetToken() {
  QVWWW* layer = Instance();
  if (!layer) return;
  layer->m_transactionToken = SecureString();
  layer->m_tokenError = layer->m_outOfDate = false;
  if (!layer->m_transactionQueue.empty()) layer->ProcessQueue();
}

void QVWWW::MoveToTransactionQueue(Ref<Request> a_request) {
  if (m_queueHardLimited && static_cast<int32_t>(m_transactionQueue.size()) >= m_queueDepth) {
    a_request->SetStatus(Status::QueueFull);
    return;
  }
  a_request->SetStatus(Status::Queued);
  m_transactionQueue.push_back(std::move(a_request));
  ProcessQueue();
}

void QVWWW::ProcessQueue() {
  if (!m_processingQueue) Start(ProcessQueueCR());
}

Routine QVWWW::ProcessQueueCR() {
  const Busy busy(m_processingQueue);
  co_await While([this] { return m_waitFirstCheck; });
  while (!m_transactionQueue.empty()) {
    const Ref<Request> request = std::move(m_transactionQueue.front());
    m_transactionQueue.pop_front();
    const bool isLogin = request->m_contactID == LOGIN_REQUEST;
    if (m_tokenError) {
      request->SetStatus(Status::InvalidToken);
    } else if (m_outOfDate) {
      request->SetStatus(Status::OutOfDate);
    } else if (isLogin || request->m_contactID == LoginIDsPort::Get().CID()) {
      co_await Through(SendTransactionCR(request));
      if (isLogin) co_await NextFrame();
    } else {
      request->SetStatus(Status::TransactionCanceled);  // the account has changed since
    }
  }
}

Routine QVWWW::SendTransactionCR(Ref<Request> a_request) {
  Request& request = *a_request;
  co_await While([this] { return m_appIsPaused; });
  bool wasResumed = std::exchange(m_retryOnInvalidToken, false);
  wasResumed |= std::exchange(m_appWasResumed, false);
  if (CheckConnection(request)) {
    std::string token;
    if (request.m_contactID != LOGIN_REQUEST) {
      if (m_transactionToken.Data().empty()) co_await Through(GetToken(request.m_contactID));
      token = m_transactionToken.Data();
      if (m_outOfDate || token.empty()) {
        request.SetStatus(m_outOfDate ? Status::OutOfDate : Status::UnableToRetrieveToken);
        co_return;
      }
    }
    m_transactionToken = SecureString();  // each token is valid only once
    co_await Through(Request::Send(a_request, std::move(token)));
    co_await While([this] { return m_appIsPaused; });
    wasResumed |= std::exchange(m_appWasResumed, false);
  }
  if (request.m_status == Status::Validating) {
    const Json& reply = request.json();
    if (!reply.IsNull()) {
      StoreBackoff(request);
      const int32_t status = reply["status"].AsInt().value_or(0);
      if (status == INVALID_TOKEN || status == EXPIRED_TOKEN) {
        log::Final(SubSys.Status() + "SendTransactionCR token issue: " + status);
      }
      if (status == EXPIRED_TOKEN) {
        m_transactionToken = SecureString();
        request.SetStatus(Status::Queued);
        m_transactionQueue.push_front(a_request);
        co_return;
      }
      if (status == INVALID_TOKEN) {
        HandleInvalidToken(request, wasResumed);
        co_return;
      }
      const std::string next = reply["token"].AsText().value_or("");
      if (!next.empty()) m_transactionToken = next;
    }
    request.SetStatus(Status::Success);
  }
  switch (request.m_status) {
    case Status::Unavailable:
    case Status::NoConnection:
    case Status::Stalled:
    case Status::TimedOut:
      m_retryOnInvalidToken = wasResumed;
      break;
    default:
      break;
  }
  WaitForConnection(request);
}

void QVWWW::HandleInvalidToken(Request& a_request, bool a_wasResumed) {
  const std::string cid = LoginIDsPort::Get().CID();
  const std::string tokenCid = a_request.json()["tokenCid"].AsText().value_or("");
  if (a_wasResumed) {
    log::Final(SubSys.Status() + "InvalidToken ignored; App was resumed. Transaction canceled, token reset.");
    m_transactionToken = SecureString();
    a_request.SetStatus(Status::TransactionCanceled);
    RaiseGuarded(PlayerDataOutOfDateEvent);
  } else if (a_request.m_contactID != LOGIN_REQUEST && a_request.m_contactID != cid) {
    log::Final(SubSys.Status() + "InvalidToken ignored; CID has changed. Transaction canceled.");
    a_request.SetStatus(Status::TransactionCanceled);
  } else if (!tokenCid.empty() && tokenCid == cid) {
    log::Final(SubSys.Status() +
               "InvalidToken ignored; conflicting token generated by same CID. Transaction canceled.");
    a_request.SetStatus(Status::TransactionCanceled);
  } else {
    m_tokenError = true;
    a_request.SetStatus(Status::InvalidToken);
    RaiseGuarded(InvalidTokenEvent);
  }
}

// Sends the request directly: in the transaction queue it would wait for itself.
Routine QVWWW::GetToken(std::string a_contactId) {
  if (!IsFullConnection(Reachability::CurrentStatus())) co_return;
  const auto outdated = [this] { m_outOfDate = true; };
  co_await Through(CheckClientVersionCR(true, true, outdated, outdated));
  if (m_outOfDate) co_return;
  const Ref<WebRequest> request =
      WebRequest::Get(ClientConfig::Get().GetVeskarURL("AuthService") + "getToken?cid=" + EscapeUrl(a_contactId));
  const double start = Clock::Real();
  while (!request->Done()) {
    if (m_timeout > 0 && Clock::Real() - start > m_timeout) co_return;
    co_await NextFrame();
  }
  if (!request->Error().empty()) co_return;
  try {
    const Json reply = Json::Parse(std::string(request->Text()));
    if (reply["status"].AsInt() == 0) m_transactionToken = reply["result"].AsText().value_or("");
  } catch (const JsonError&) {
    log::Final(SubSys.Error() + "The account service returned no token");
  }
}

}  // namespace qorv
