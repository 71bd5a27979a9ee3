#include "store/shop/purchases/DailyPurchaseProcess.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "store/shop/QorvStoreManager.h"

namespace qorv {

QORV_DESCRIBE(DailyPurchaseProcess) {}

void DailyPurchaseProcess::StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) {
  m_queue = &a_queue;
  m_displayFinishedCallback = std::move(a_displayFinished);
  QorvStoreManager::Get().ActiveProcessItemTitle = Item().Title();
  const Ref<DailyPurchaseProcess> self(this);
  if (Buy([self](const DailyStoreItem::Reply* a_reply) { self->OnBought(a_reply); })) return;
  QorvStoreManager::Get().ActiveProcessItemTitle.clear();
  End();
  m_displayFinishedCallback();
}

// If the request was already sent, the purchase is not canceled on the server. Only its result is ignored.
bool DailyPurchaseProcess::TryCancel() {
  m_isCancelled = true;
  End();
  return true;
}

void DailyPurchaseProcess::End() {
  OnEnd();
  if (m_callback) m_callback();
}

void DailyPurchaseProcess::OnBought(const DailyStoreItem::Reply* a_reply) {
  OnAnswer();
  if (m_isCancelled) {
    if (m_callback) m_callback();
    return;
  }
  if (!a_reply || a_reply->StatusCode != 0) {
    Fail(a_reply);
    return;
  }
  const Ref<DailyPurchaseProcess> self(this);
  QorvStoreManager::Get().RegisterFinishedPurchase([self](LootBundle& a_bundle) { self->OnLoot(a_bundle); });
}

void DailyPurchaseProcess::OnLoot(LootBundle& a_bundle) {
  Guarded(this, "showing the purchased goods", [&] {
    if (const Ref<QorvShopProcess> display = MakeDisplay(a_bundle)) m_queue->EnqueueProcess(display);
  });
  Guarded(this, "ending a purchase", [&] {
    QorvStoreManager::Get().ActiveProcessItemTitle.clear();
    Item().RefreshDisplayCost();
    End();
  });
  m_displayFinishedCallback();
}

void DailyPurchaseProcess::Fail(const DailyStoreItem::Reply* a_reply) {
  QorvStoreManager& store = QorvStoreManager::Get();
  Guarded(this, "ending a failed purchase", [&] {
    store.ReportFailedPurchase();
    OnEnd();
    m_queue->TryCancelPendingProcesses();
    if (m_callback) m_callback();
  });

  const LocSettings& texts = LocSettings::Current();
  const auto args = New<MadlibBlock>();
  args->AddArg("ITEM", Item().Title());
  if (a_reply) {
    args->AddArg("STATE", Purchasing::State::Completed);
    args->AddArg("CODE", a_reply->StatusCode);
    args->AddArg("MSG", a_reply->StatusMessage);
  }
  ShowError({a_reply ? texts.PurchaseGenericResult() : texts.PurchaseTokenError(), args}, m_displayFinishedCallback);
  store.ActiveProcessItemTitle.clear();
  OnFailed();
}

}  // namespace qorv
