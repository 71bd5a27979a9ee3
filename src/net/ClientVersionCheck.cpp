#include "net/ClientVersionCheck.h"

#include "assets/patching/AssetFactoryPatcher.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(ClientVersionCheck) {}

bool ClientVersionCheck::CheckForDataOutOfDate = false;

void ClientVersionCheck::Run() {
  if (!m_isDone) return;
  m_isDone = m_isSuccessful = m_clientOutOfDate = m_dataOutOfDate = false;
  Runnable::Run(RunCR(Ref<ClientVersionCheck>(this)), "PatcherVersionCheck");
}

Routine ClientVersionCheck::RunCR(Ref<ClientVersionCheck> a_self) {
  Routine check = AssetFactoryPatcher::CheckClientVersion(false, [a_self](bool a_versionChecked, bool a_outOfDate) {
    a_self->m_isSuccessful = a_versionChecked;
    a_self->m_clientOutOfDate = a_versionChecked && a_outOfDate;
  });
  co_await Through(std::move(check));
  const std::string local = ClientVersion::ConfigVersion().LocalVersion().Release();
  const std::string web = AssetFactory::WebVersion().Release();
  a_self->m_dataOutOfDate = !local.empty() && !web.empty() && local != web;
  a_self->m_isDone = true;
}

std::string ClientVersionCheck::ToString() const {
  return Fill("ClientVersionCheck - IsDone[{0}] IsSuccessful[{1}] ClientOutOfDate[{2}] DataOutOfDate[{3}]", m_isDone,
              m_isSuccessful, m_clientOutOfDate, m_dataOutOfDate);
}

}  // namespace qorv
