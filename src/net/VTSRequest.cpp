#include "net/VTSRequest.h"

#include "foundation/files/Cipher.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/ClientID.h"
#include "net/Outbox.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/ports/MessageBoxPort.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

QORV_DESCRIBE(VTSRequest) {}
QORV_DESCRIBE(PendingVTSRequestContainer) {}

VTSRequest::VTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form, Callback a_onDone,
                       Options a_options)
    : m_id(Cipher::NewGuid()),
      m_vtsReqURL(std::move(a_relativeServiceURL)),
      m_vtsParams(std::move(a_form)),
      m_vtsCallback(std::move(a_onDone)),
      m_options(std::move(a_options)) {
  // The server processes each id only once, even if the request is sent several times.
  m_vtsParams.emplace_back("RequestID", Value(m_id));
  m_vtsParams.emplace_back("ClientID", Value(ClientID()));
}

void VTSRequest::OnSuccess(const Response* a_response) {
  // Releases both callbacks, which may own this request (reference cycle).
  const Callback callback = std::exchange(m_vtsCallback, nullptr);
  const auto unused = std::exchange(m_options.onFail, nullptr);
  m_done = true;
  if (callback && !m_isGivenUp) Guarded(this, "the callback for a response", [&] { callback(a_response); });
}

bool VTSRequest::OnFail() {
  if (m_failCalled || m_isGivenUp) return true;
  if (!m_options.onFail) return m_options.callNormalCallbackOnFailure;
  m_failCalled = true;
  const auto callback = std::exchange(m_options.onFail, nullptr);
  const auto unused = std::exchange(m_vtsCallback, nullptr);
  Guarded(this, "the callback for a failed request", callback);
  m_done = true;
  return true;
}

void VTSRequest::ReportAbandoned() {
  if (std::exchange(m_isUnanswered, false) && !m_options.outlivesProgram) QVServiceClient::AddAbandonedRequest(m_id);
}

void VTSRequest::Fail() {
  ReportAbandoned();
  m_success = false;
  if (m_options.callNormalCallbackOnFailure) {
    OnSuccess(nullptr);
  } else {
    OnFail();
  }
  m_failCalled = true;  // OnFail then returns true: a missing response alone does not end the connection
}

void VTSRequest::GiveUp() {
  ReportAbandoned();
  m_isGivenUp = true;
  // The callbacks may own this request (reference cycle).
  const auto unused = std::exchange(m_vtsCallback, nullptr);
  const auto unusedToo = std::exchange(m_options.onFail, nullptr);
}

void VTSRequest::Drop() {
  if (m_done) return;
  Fail();
  GiveUp();
  m_done = true;
}

// Checks the connection immediately. After a long time offline, the next regular check may be minutes away.
static Routine CheckReachabilityCR() {
  const auto isDone = std::make_shared<bool>(false);
  Reachability::Check([isDone](ReachabilityStatus) { *isDone = true; });
  co_await While([&] { return !*isDone; });
}

Routine VTSRequest::Process() {
  const Ref<VTSRequest> self(this);
  const int32_t account = Account::Number();
  for (int retries = 3; !m_done && !m_isGivenUp;) {
    if (Account::HasChangedSince(account)) {
      Fail();  // the request must not be sent for the new account
      break;
    }
    Ref<QVServiceClient::ServiceRequest> call;
    if (!Guarded(this, "sending a request", [&] { call = QVServiceClient::Request(m_vtsReqURL, m_vtsParams); })) {
      Fail();  // an argument cannot be serialized; retrying would not help
      break;
    }
    m_isUnanswered = call != nullptr;
    if (call) co_await call;
    if (m_isGivenUp || m_done) break;
    if (m_options.isOfAccount && Account::HasChangedSince(account)) continue;
    if (call && call->Response) {
      m_isUnanswered = false;
      if (m_options.outlivesProgram && call->Response->IsProcessed()) Outbox::Forget(m_id);
      m_success = call->Response->StatusCode == 0;
      // Another device has changed the player. ServerActionManager checks the responses to batches itself.
      if (!m_success && m_options.waitForActions && call->Response->Error() == ErrorCodes::ActionBatchFail) {
        ServerActionManager::Get().ReportSyncError(*call->Response);
      }
      const bool isGone = call->Response->Error() == ErrorCodes::InvalidPurchase;
      if (m_success || m_options.callNormalCallbackOnFailure) {
        OnSuccess(call->Response.Get());
      } else if (isGone || call->Response->Error() == ErrorCodes::CostMessageError) {
        // The client's content is older than the server's, and shows another price or other goods. Nothing has changed
        // on the server.
        MessageBoxPort::Get().ShowMessage(isGone ? New<LocalizationText>("Store", "NoLongerOnSale")
                                                 : New<LocalizationText>("Server", "NewPrice"));
        m_failCalled = true;  // no reason to end the connection
        OnSuccess(call->Response.Get());
      } else {
        OnFail();
      }
      break;
    }

    // There was no response. Automatic retries are useless without a connection.
    const auto hasNoConnection = [] { return Reachability::CurrentStatus() == ReachabilityStatus::No_Connection; };
    const bool isOffline = call && hasNoConnection();
    if (isOffline) {
      co_await Through(CheckReachabilityCR());  // the device may have been connected again since the last check
      if (!hasNoConnection()) continue;
    }
    const bool isUnableToSend = !call || isOffline;
    if (isOffline || (call && !m_options.autoRetry && !m_options.retriesSilently)) retries = 0;
    if (retries > 0) {
      --retries;
      co_await Seconds(4);
      continue;
    }
    co_await While([] { return LoginPort::Get().IsInDisconnectedState(); });
    if (m_done) break;  // dropped meanwhile: do not ask the player to retry
    if (!m_options.autoRetry && !isUnableToSend) {
      Fail();
      break;
    }
    m_userWantsRetry = false;
    ServerActionManager::Get().AskToRetry([self] { self->m_userWantsRetry = true; });
    co_await While([this] { return !m_userWantsRetry && !m_isGivenUp; });
    co_await Through(CheckReachabilityCR());
    if (isUnableToSend) co_await Seconds(0.5f);
    QVServiceClient::ResetTimeout();
    retries = 3;
  }
  m_done = true;
}

// --- PendingVTSRequestContainer ---

PendingVTSRequestContainer::PendingVTSRequestContainer(std::string a_url, VTSRequest::Callback a_onDone,
                                                       std::function<void()> a_onFail)
    : m_url(std::move(a_url)), m_onDone(std::move(a_onDone)), m_onFail(std::move(a_onFail)) {}

void PendingVTSRequestContainer::Cleanup() {
  m_active = false;
  if (const Ref<VTSRequest> request = std::exchange(m_activeRequest, nullptr)) request->Canceled = true;
}

void PendingVTSRequestContainer::Send(QVServiceClient::Form a_form, VTSRequest::Callback a_onDone,
                                      std::function<void()> a_onFail) {
  if (!m_active) return;
  if (m_activeRequest) m_activeRequest->Canceled = true;
  // Ignores responses to requests that have been replaced or cancelled.
  const auto finish = [self = Ref<PendingVTSRequestContainer>(this), asked = ++m_asked](const auto& a_call) {
    if (self->m_asked != asked || !self->m_activeRequest) return;
    a_call(*self);
    if (self->m_asked == asked) self->m_activeRequest = nullptr;
  };
  VTSRequest::Options options;
  options.onFail = [finish, a_onFail = std::move(a_onFail)] {
    finish([&](PendingVTSRequestContainer& a_self) {
      if (a_self.m_onFail) a_self.m_onFail();
      if (a_onFail) a_onFail();
    });
  };
  const auto onDone = [finish, a_onDone = std::move(a_onDone)](const VTSRequest::Response* a_response) {
    finish([&](PendingVTSRequestContainer& a_self) {
      if (a_self.m_onDone) a_self.m_onDone(a_response);
      if (a_onDone) a_onDone(a_response);
    });
  };
  m_activeRequest = New<VTSRequest>(m_url, std::move(a_form), onDone, std::move(options));
  if (ServerActionManager::Instance()) ServerActionManager::Instance()->EnqueueVTSRequest(m_activeRequest);
}

}  // namespace qorv
