/*
 * Defines the queue that the store manager creates on first use and hands out through
 * ProcessQueue(). The manager passes its own object id as the critical section id.
 */
#include "store/shop/QorvShopProcessQueue.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "store/shop/QorvShopProcess.h"
#include "store/shop/QorvStoreManager.h"

namespace qorv {

QORV_DESCRIBE(QorvShopProcessQueue) {
  type.In<QorvStoreManager>();
}

QorvShopProcessQueue::QorvShopProcessQueue(int32_t a_criticalSectionID) : m_criticalSectionID(a_criticalSectionID) {}
QorvShopProcessQueue::~QorvShopProcessQueue() = default;

void QorvShopProcessQueue::EnqueueProcess(Ref<QorvShopProcess> /*a_process*/) {
  NotBuilt("QorvShopProcessQueue::EnqueueProcess");
}

// There is one callback per queue: a new one replaces the old, and an empty one removes it.
void QorvShopProcessQueue::SetQueueFinishedCallback(std::function<void()> a_callback) {
  m_queueFinishedCallback = std::move(a_callback);
}

void QorvShopProcessQueue::TryCancelPendingProcesses() {}

void QorvShopProcessQueue::ForceClearAllProcesses() {}

}  // namespace qorv
