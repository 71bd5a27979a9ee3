#include "net/PingService.h"

#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(PingService) {}

void PingService::Ping() {
  if (m_running) return;
  m_result = -1;
  m_isDone = Reachability::AlwaysOffline();
  if (m_isDone) return;
  m_running = true;
  Runnable::Run(PingInternal(Ref<PingService>(this)), "PingServiceInternal");
}

Routine PingService::PingInternal(Ref<PingService> a_self) {
  co_await While([] { return !ClientConfig::Get().IsInitialized(); });
  QVWWWOptions options;
  options.timeout = 10;
  const std::string url = ClientConfig::Get().GetVeskarURL("AuthService") + "ping";
  const Ref<QVWWW::Request> request = QVWWW::RequestContents(url, std::nullopt, options);
  co_await request;
  const std::optional<int32_t> status = request->json()["status"].AsInt();
  if (request->Status() != QVWWW::Status::Success) {
    a_self->m_resultMsg = Fill("Ping failed, status({0})", Value(request->Status()).ToText());
  } else if (!status) {
    a_self->m_resultMsg = "Failed to parse response";
  } else {
    a_self->m_result = *status;
    if (*status != 0) a_self->m_resultMsg = request->json()["statusMessage"].AsText().value_or("");
  }
  a_self->m_isDone = true;
  a_self->m_running = false;
}

std::string PingService::ToString() const {
  return Fill("PingService - IsDone[{0}] IsSuccessful[{1}] Result[{2}] ResultMsg[{3}]", m_isDone, IsSuccessful(),
              m_result, m_resultMsg);
}

}  // namespace qorv
