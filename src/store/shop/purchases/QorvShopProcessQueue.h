// Runs the processes of the shop one after another. While one runs or waits, nobody is told that his program is too
// old.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>

#include "foundation/Ref.h"

namespace qorv {

class QorvShopProcess;

class QorvShopProcessQueue final : public Object {
  QORV_TYPE(QorvShopProcessQueue, Object)
 public:
  explicit QorvShopProcessQueue(int32_t a_criticalSectionID);
  ~QorvShopProcessQueue() override;

  void EnqueueProcess(Ref<QorvShopProcess> a_process);  // starts it at once when nothing runs
  bool IsQueueActive() const { return m_activeProcess || !m_pendingProcesses.empty(); }
  void SetQueueFinishedCallback(std::function<void()> a_callback);  // called each time the queue has run dry
  void TryCancelPendingProcesses();                                 // after a failed purchase
  void ForceClearAllProcesses();                                    // the shop is closed whatever happens

 private:
  void ProcessNextLootBundleDisplay();
  void OnDisplayFinished(uint32_t a_run);
  void TryExitVersionCriticalSection();

  std::deque<Ref<QorvShopProcess>> m_pendingProcesses;
  Ref<QorvShopProcess> m_activeProcess;
  uint32_t m_run = 0;  // of the running process; answers to others are for nobody
  int32_t m_criticalSectionID;
  std::function<void()> m_queueFinishedCallback;
  bool m_inVersionCriticalSection = false;
};

}  // namespace qorv
