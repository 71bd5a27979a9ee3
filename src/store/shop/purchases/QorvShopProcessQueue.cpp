#include "store/shop/purchases/QorvShopProcessQueue.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "services/login/LoginManager.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/purchases/QorvShopProcess.h"

namespace qorv {

QORV_DESCRIBE(QorvShopProcessQueue) {
  type.In<QorvStoreManager>();
}

QorvShopProcessQueue::QorvShopProcessQueue(int32_t a_criticalSectionID) : m_criticalSectionID(a_criticalSectionID) {}
QorvShopProcessQueue::~QorvShopProcessQueue() = default;

void QorvShopProcessQueue::SetQueueFinishedCallback(std::function<void()> a_callback) {
  m_queueFinishedCallback = std::move(a_callback);
}

void QorvShopProcessQueue::EnqueueProcess(Ref<QorvShopProcess> a_process) {
  m_pendingProcesses.push_back(std::move(a_process));
  if (m_activeProcess) return;
  if (!LoginManager::ShuttingDown() && LoginManager::HasInstance()) {
    m_inVersionCriticalSection = true;
    LoginManager::Instance()->EnterVersionCriticalSection(m_criticalSectionID);
  }
  ProcessNextLootBundleDisplay();
}

void QorvShopProcessQueue::ProcessNextLootBundleDisplay() {
  m_activeProcess = nullptr;
  if (m_pendingProcesses.empty()) {
    TryExitVersionCriticalSection();
    const auto finished = m_queueFinishedCallback;
    if (finished) finished();
    return;
  }
  const Ref<QorvShopProcess> process = m_pendingProcesses.front();
  m_pendingProcesses.pop_front();
  m_activeProcess = process;
  while (!m_pendingProcesses.empty() && process->CombineWith(*m_pendingProcesses.front())) {
    m_pendingProcesses.pop_front();
  }
  // StartProcess may finish immediately, and the next process may start before it returns.
  const uint32_t run = ++m_run;
  const Ref<QorvShopProcessQueue> self(this);
  if (!Guarded(process.Get(), "starting a process of the shop",
               [&] { process->StartProcess(*this, [self, run] { self->OnDisplayFinished(run); }); })) {
    OnDisplayFinished(run);
  }
}

void QorvShopProcessQueue::OnDisplayFinished(uint32_t a_run) {
  if (a_run != m_run) return;
  ++m_run;
  ProcessNextLootBundleDisplay();
}

void QorvShopProcessQueue::TryCancelPendingProcesses() {
  for (const Ref<QorvShopProcess>& process : std::exchange(m_pendingProcesses, {})) {
    if (!process->TryCancel()) m_pendingProcesses.push_back(process);
  }
}

void QorvShopProcessQueue::ForceClearAllProcesses() {
  m_pendingProcesses.clear();
  ++m_run;
  if (const Ref<QorvShopProcess> running = std::exchange(m_activeProcess, nullptr)) running->TryCancel();
  if (QorvStoreManager::HasInstance()) QorvStoreManager::Instance()->ForgetActiveLootBundle();
  TryExitVersionCriticalSection();
}

void QorvShopProcessQueue::TryExitVersionCriticalSection() {
  if (!m_inVersionCriticalSection || LoginManager::ShuttingDown()) return;
  m_inVersionCriticalSection = false;
  if (LoginManager::HasInstance()) LoginManager::Instance()->ExitVersionCriticalSection(m_criticalSectionID);
}

}  // namespace qorv
