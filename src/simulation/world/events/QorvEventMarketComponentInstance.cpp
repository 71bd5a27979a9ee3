/*
 * Keeps a player's balance and purchase counts for the market of one live event. Currency comes in
 * when the progress bar grows or when a requested amount is confirmed, and both ways pass through
 * AddCurrencyDirect, which applies the booster. A purchase is first checked here against balance
 * and limit, then sent to the server, and the balance and count change only when a reply with a
 * result arrives. Replies are applied to the instance that Newest returns, since a sync can
 * replace the player's event data in the meantime.
 */
#include "simulation/world/events/QorvEventMarketComponentInstance.h"

#include <algorithm>

#include <fmt/format.h>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/rewards/GrantRewardLists.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {

QORV_DESCRIBE(EventMarketPurchaseRecord) {
  QORV_FIELDS(m_itemTemplateID, m_purchaseCount);
}
QORV_DESCRIBE(QorvEventMarketComponentInstance) {
  QORV_FIELDS(CurrencyBalance, m_purchaseRecords);
  type.Add("m_progressBarInstance", &Self::m_progressBarInstance).With(New<MayBeNone>());
}
QORV_DESCRIBE(QorvEventMarketPurchaseMessage) {
  QORV_FIELDS(InstanceIdentifier, ComponentID, ItemID, Quantity, Cost, SafeID);
}
QORV_DESCRIBE(QorvEventMarketPurchaseResponse) {
  QORV_FIELDS(Rewards, Quantity, CurrencySpent);
}

LogSubSystem& QorvEventMarketComponentInstance::SubSys =
    LogSubSystem::Create("QorvEvent:QorvEventMarketComponentInstance", LogLevel::All);

QorvEventMarketPurchaseResponse::QorvEventMarketPurchaseResponse() = default;
QorvEventMarketPurchaseResponse::~QorvEventMarketPurchaseResponse() = default;

EventMarketPurchaseRecord::EventMarketPurchaseRecord(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

QorvEventMarketComponentInstance::QorvEventMarketComponentInstance() = default;
QorvEventMarketComponentInstance::~QorvEventMarketComponentInstance() = default;

// Sets the template directly, so MakeRecords needs no search in the manager.
QorvEventMarketComponentInstance::QorvEventMarketComponentInstance(QorvEventMarketComponentTemplate& a_template)
    : m_template(&a_template) {
  m_componentId = a_template.m_templateID;
  MakeRecords();
}
QorvEventMarketComponentInstance::QorvEventMarketComponentInstance(int32_t a_componentId) {
  // Has to be set before MakeRecords, because Template() searches by this id.
  m_componentId = a_componentId;
  MakeRecords();
}
// Does not call MakeRecords, since the purchase records are among the fields described for
// reading. New ones would lose the counts or stand beside the old ones.
QorvEventMarketComponentInstance::QorvEventMarketComponentInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// Starts a count of zero for each item of the template. Without a template there are no records,
// and CanBuy then refuses whatever it is asked.
void QorvEventMarketComponentInstance::MakeRecords() {
  if (!Template()) return;
  for (const auto& item : Template()->Items) {
    m_purchaseRecords.push_back(New<EventMarketPurchaseRecord>(item->m_itemTemplateID));
  }
}

QorvEventMarketComponentTemplate* QorvEventMarketComponentInstance::Template() const {
  // The template is looked up on first use and then kept, which is why the member is mutable. A
  // failed search is not remembered, so the next call tries again.
  if (!m_template) {
    m_template = QorvEventManager::Get().GetMarketComponentTemplate(m_componentId);
  }
  return m_template.Get();
}
// Returns the first item with this id. The pointer is borrowed from the template.
QorvEventMarketItemTemplate* QorvEventMarketComponentInstance::GetItemTemplate(int32_t a_itemID) const {
  if (!Template()) return nullptr;
  const auto found = std::ranges::find(Template()->Items, a_itemID, &QorvEventMarketItemTemplate::m_itemTemplateID);
  return found == Template()->Items.end() ? nullptr : found->Get();
}
EventMarketPurchaseRecord* QorvEventMarketComponentInstance::GetPurchaseRecord(int32_t a_itemID) const {
  const auto found = std::ranges::find(m_purchaseRecords, a_itemID, &EventMarketPurchaseRecord::m_itemTemplateID);
  return found == m_purchaseRecords.end() ? nullptr : found->Get();
}

bool QorvEventMarketComponentInstance::CanBuy(const QorvEventMarketItemTemplate& a_item, int32_t a_quantity) const {
  const EventMarketPurchaseRecord* record = GetPurchaseRecord(a_item.m_itemTemplateID);
  // Adds in 64 bits so that a large quantity cannot overflow. With a limit of 5 and a count of 4,
  // one more is allowed (5 <= 5) but two are not (6 > 5).
  return record && a_item.Cost <= CurrencyBalance && int64_t{record->m_purchaseCount} + a_quantity <= a_item.Limit;
}
const QorvEventMarketItemTemplate* QorvEventMarketComponentInstance::CheapestAffordableItem() const {
  // An empty list has to be caught here, because min_element would return its end, which must not
  // be dereferenced.
  if (!Template() || Template()->Items.empty()) return nullptr;
  // If even the lowest cost is above the balance, no other item can be paid for either, so one
  // comparison is enough. The first of several equally cheap items is taken.
  const auto& item = *std::ranges::min_element(Template()->Items, {}, &QorvEventMarketItemTemplate::Cost);
  return item->Cost > 0 && item->Cost <= CurrencyBalance ? item.Get() : nullptr;
}

void QorvEventMarketComponentInstance::ResetDailyLimits() {
  for (const Ref<EventMarketPurchaseRecord>& record : m_purchaseRecords) {
    const QorvEventMarketItemTemplate* item = GetItemTemplate(record->m_itemTemplateID);
    // Counts with the period Event last for the whole event and stay. A record whose item is no
    // longer in the template stays unchanged, too.
    if (item && item->LimitPeriodType == QorvEventMarketItemTemplate::PeriodType::Daily) record->m_purchaseCount = 0;
  }
}

// --- Currency ---

static int32_t Clamp(int64_t a_amount) {
  return static_cast<int32_t>(std::clamp<int64_t>(a_amount, INT32_MIN, INT32_MAX));
}
// Gives the same result as the server, which calculates with a FixedValue if the amount fits into one.
static int32_t Multiply(int32_t a_amount, FixedValue a_multiplier) {
  // The conversion to float and fixed point can change a large amount, so the result is compared
  // with the original. If they differ, the whole number is multiplied instead. An amount of 10
  // with a multiplier of 1.5 gives 15 either way, and 5 gives 7, because the shift rounds down.
  const FixedValue amount(static_cast<float>(a_amount));
  const int64_t product = amount.ToInt() == a_amount
                              ? int64_t{amount.m_rawValue} * a_multiplier.m_rawValue >> FixedValue::c_fractionBits
                              : int64_t{a_amount} * a_multiplier.m_rawValue;
  return Clamp(product >> FixedValue::c_fractionBits);
}

void QorvEventMarketComponentInstance::ProcessEvent(ServerShared::EventParticipant& a_participant,
                                                    const QorvEventData& a_record) {
  if (!m_progressBarInstance) return;
  // The bar does not report what it gained, so the growth is measured as a difference. If progress
  // goes from 40 to 55, the player earns 15 before the booster; without growth there is nothing to
  // add.
  const int32_t before = m_progressBarInstance->Progress();
  // Passes no event id, because earning currency does not count as progress in the event.
  m_progressBarInstance->ProcessEvent(a_participant, FixedValue::ONE, nullptr, -1);
  const int32_t growth = m_progressBarInstance->Progress() - before;
  if (growth > 0) AddCurrencyDirect(growth, a_record);
}

void QorvEventMarketComponentInstance::AddCurrencyDirect(int32_t a_amount, const QorvEventData& a_record) {
  // Without an identifier no booster can be looked up, so the amount counts once.
  const FixedValue multiplier =
      m_instanceIdentifier ? a_record.GetEventBoosterMultiplier(*m_instanceIdentifier) : FixedValue::ONE;
  const int32_t gained = Multiply(a_amount, multiplier);
  // A console command may take away more than the player has.
  CurrencyBalance = Clamp(std::max(int64_t{CurrencyBalance} + gained, int64_t{0}));
  // Reports the multiplied amount, not the real change of the balance. Taking 50 from a balance of
  // 30 reports -50 and a balance of 0.
  AnalyticsPort::Get().EventCurrencyGained(m_componentId, gained, EventTemplateID(), CurrencyBalance);
}

void QorvEventMarketComponentInstance::AddCurrency(int32_t a_amount, std::function<void(bool)> a_callback) {
  ServerActionManager::SendVTSRequest(
      "QorvEventsAPI/RequestAddEventCurrency",
      {{"a_instanceIdentifier", Value(m_instanceIdentifier)},
       {"a_componentID", Value(m_componentId)},
       {"a_amount", Value(a_amount)}},
      [self = Ref<Self>(this), a_amount, callback = std::move(a_callback)](const ServerActionManager::Response*) {
        const QorvEventData* record = CurrentRecord();
        // The booster is applied here, after the reply; the request carries the plain amount.
        if (record) Newest(*self, &QorvEventData::m_activeMarketContainer).AddCurrencyDirect(a_amount, *record);
        if (callback) callback(true);
      });
}

// --- Items ---

void QorvEventMarketComponentInstance::RequestPurchaseItem(int32_t a_itemID, int32_t a_quantity,
                                                           PurchaseCallback a_callback) {
  // A purchase that is refused here reaches the callback at once, before this method returns, and
  // no request is sent.
  const QorvEventMarketItemTemplate* item = GetItemTemplate(a_itemID);
  if (!item || !CanBuy(*item, a_quantity)) {
    if (a_callback) a_callback(false, nullptr);
    return;
  }
  const std::string details = fmt::format("Collecting rewards Event Market EventID:{} ItemID:{} SafeID:{} Quantity:{}",
                                          EventTemplateID(), a_itemID, item->SafeID, a_quantity);
  const auto message = New<QorvEventMarketPurchaseMessage>(m_instanceIdentifier, m_componentId, a_itemID, a_quantity);
  // Sends the price and safe that this device knows, along with the quantity. The cost is for one
  // item and is not multiplied.
  message->Cost = item->Cost;
  message->SafeID = item->SafeID;
  ServerActionManager::SendVTSRequest(
      "QorvEventsAPI/RequestPurchaseEventItem", {{"a_purchaseMessage", Value(message)}},
      [self = Ref<Self>(this), a_itemID, safeID = item->SafeID, details,
       callback = std::move(a_callback)](const ServerActionManager::Response* a_response) {
        const auto reply = a_response->Get<Ref<QorvEventMarketPurchaseResponse>>();
        if (reply) {
          Self& newest = Newest(*self, &QorvEventData::m_activeMarketContainer);
          // Kept from before the payment, because the analytics call below reports the old
          // balance.
          const int32_t balance = newest.CurrencyBalance;
          // Uses the amount from the reply instead of cost times quantity. A balance of 120 with
          // 100 spent becomes 20.
          newest.CurrencyBalance = Clamp(int64_t{balance} - reply->CurrencySpent);
          if (EventMarketPurchaseRecord* bought = newest.GetPurchaseRecord(a_itemID)) {
            // Adds the quantity that the server confirmed, which may differ from the one
            // requested.
            bought->m_purchaseCount = Clamp(int64_t{bought->m_purchaseCount} + reply->Quantity);
          }
          GrantRewardLists({{safeID, reply->Rewards.Get()}}, details);
          AnalyticsPort::Get().MarketItemPurchased(a_itemID, balance);
        } else {
          ClientPort::Get().ReloadWhenIdle();  // the player may have spent the currency on another device
        }
        // Runs last, so the callback already sees the new balance and count. The rewards are
        // borrowed from the reply; a callback that needs them later has to keep a Ref.
        if (callback) callback(reply != nullptr, reply ? reply->Rewards.Get() : nullptr);
      });
}

}  // namespace qorv
