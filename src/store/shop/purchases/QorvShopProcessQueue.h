// Runs the processes of the shop one after another. While the queue is not empty, the player is not asked to update the
// program.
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

  void EnqueueProcess(Ref<QorvShopProcess> a_process);  // starts the process immediately if the queue is empty
  bool IsQueueActive() const { return m_activeProcess || !m_pendingProcesses.empty(); }
  void SetQueueFinishedCallback(std::function<void()> a_callback);  // called each time the queue becomes empty
  void TryCancelPendingProcesses();                                 // called after a failed purchase
  void ForceClearAllProcesses();                                    // called when the shop is closed

 private:
  void ProcessNextLootBundleDisplay();
  void OnDisplayFinished(uint32_t a_run);
  void TryExitVersionCriticalSection();

  std::deque<Ref<QorvShopProcess>> m_pendingProcesses;
  Ref<QorvShopProcess> m_activeProcess;
  uint32_t m_run = 0;  // identifies the running process; results of earlier ones are ignored
  int32_t m_criticalSectionID;
  std::function<void()> m_queueFinishedCallback;
  bool m_inVersionCriticalSection = false;
};

}  // namespace qorv
