// The market of a live event. The player earns its currency by filling its progress bar and spends it on items.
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
  int32_t m_purchaseCount = 0;  // since the limit was last reset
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

  QorvEventMarketComponentTemplate* Template() const;                    // may return null
  QorvEventMarketItemTemplate* GetItemTemplate(int32_t a_itemID) const;  // may return null
  EventMarketPurchaseRecord* GetPurchaseRecord(int32_t a_itemID) const;  // may return null
  // True if the limit allows this many of the item, and the balance pays for one of them. Ignores its requirements.
  bool CanBuy(const QorvEventMarketItemTemplate& a_item, int32_t a_quantity) const;
  // Returns the cheapest item if the balance is high enough for it, otherwise null. Ignores its limit.
  const QorvEventMarketItemTemplate* CheapestAffordableItem() const;
  void ResetDailyLimits();

  void ProcessEvent(ServerShared::EventParticipant& a_participant, const QorvEventData& a_record);
  void AddCurrencyDirect(int32_t a_amount, const QorvEventData& a_record);   // multiplied by the event's booster
  void AddCurrency(int32_t a_amount, std::function<void(bool)> a_callback);  // asks the server first
  // Checks the purchase limit and whether the player can pay for one item. The server decides how much is spent.
  void RequestPurchaseItem(int32_t a_itemID, int32_t a_quantity, PurchaseCallback a_callback);

  int32_t CurrencyBalance = 0;
  std::vector<Ref<EventMarketPurchaseRecord>> m_purchaseRecords;  // one for each item of the template
  Ref<RewardProgressBarInstance> m_progressBarInstance;           // may be null; then mission events earn no currency

 private:
  void MakeRecords();

  mutable Ref<QorvEventMarketComponentTemplate> m_template;
};

// --- The messages for a purchase ---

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
  std::optional<int32_t> Cost;    // of one item, as displayed
  std::optional<int32_t> SafeID;  // as displayed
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
