// The market of a live event: the player earns its currency by what fills its bar, and spends it on goods.
#pragma once

#include "simulation/world/events/QorvEventComponentInstance.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

class QorvEventMarketComponentTemplate;
class QorvEventMarketItemTemplate;

class EventMarketPurchaseRecord : public Object {
  QORV_TYPE(EventMarketPurchaseRecord, Object)
 public:
  EventMarketPurchaseRecord() = default;
  explicit EventMarketPurchaseRecord(int32_t a_itemTemplateID) : m_itemTemplateID(a_itemTemplateID) {}
  explicit EventMarketPurchaseRecord(QSJsonReader& a_reader);

  int32_t m_itemTemplateID = 0;
  int32_t m_purchaseCount = 0;  // since the limit began anew
};

class QorvEventMarketComponentInstance : public QorvEventComponentInstance {
  QORV_TYPE(QorvEventMarketComponentInstance, QorvEventComponentInstance)
 public:
  using PurchaseCallback = std::function<void(bool, LootTableRewards*)>;
  static LogSubSystem& SubSys;

  QorvEventMarketComponentInstance();
  explicit QorvEventMarketComponentInstance(QorvEventMarketComponentTemplate& a_template);
  explicit QorvEventMarketComponentInstance(int32_t a_componentId);
  explicit QorvEventMarketComponentInstance(QSJsonReader& a_reader);
  ~QorvEventMarketComponentInstance() override;

  QorvEventMarketComponentTemplate* Template() const;                    // may be none
  QorvEventMarketItemTemplate* GetItemTemplate(int32_t a_itemID) const;  // may be none
  EventMarketPurchaseRecord* GetPurchaseRecord(int32_t a_itemID) const;  // may be none
  void ResetDailyLimits();

  void ProcessEvent(ServerShared::EventParticipant& a_participant, const QorvEventData& a_record);
  void AddCurrencyDirect(int32_t a_amount, const QorvEventData& a_record);   // a booster of the event multiplies it
  void AddCurrency(int32_t a_amount, std::function<void(bool)> a_callback);  // through the server
  // The server says what was spent; here the price of one is tested, and the limit.
  void RequestPurchaseItem(int32_t a_itemID, int32_t a_quantity, PurchaseCallback a_callback);

  int32_t CurrencyBalance = 0;
  std::vector<Ref<EventMarketPurchaseRecord>> m_purchaseRecords;  // one for each item of the template
  Ref<RewardProgressBarInstance> m_progressBarInstance;           // may be none: then nothing is earned by events

 private:
  void MakeRecords();

  mutable Ref<QorvEventMarketComponentTemplate> m_template;
};

// --- What the server hears and says about a purchase ---

class QorvEventMarketPurchaseMessage : public Object {
  QORV_TYPE(QorvEventMarketPurchaseMessage, Object)
 public:
  QorvEventMarketPurchaseMessage(Ref<QorvEventInstanceIdentifier> a_event, int32_t a_componentID, int32_t a_itemID,
                                 int32_t a_quantity)
      : InstanceIdentifier(std::move(a_event)), ComponentID(a_componentID), ItemID(a_itemID), Quantity(a_quantity) {}

  Ref<QorvEventInstanceIdentifier> InstanceIdentifier;
  int32_t ComponentID;
  int32_t ItemID;
  int32_t Quantity;
};

class QorvEventMarketPurchaseResponse : public Object {
  QORV_TYPE(QorvEventMarketPurchaseResponse, Object)
 public:
  QorvEventMarketPurchaseResponse();
  ~QorvEventMarketPurchaseResponse() override;

  Ref<LootTableRewards> Rewards;
  int32_t Quantity = 0;
  int32_t CurrencySpent = 0;
};

}  // namespace qorv
