#include "services/friends/SocialGift.h"

#include <algorithm>

#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SocialGift) {
  QORV_FIELDS(m_quantity, m_name, m_sku);
}

QORV_DESCRIBE_STRUCT(SocialGiftStats) {
  QORV_FIELDS(MaxQuantityReceived, MaxQuantitySent, NumReceived, NumSent, QuantityReceived, QuantitySent);
}

static SocialGift::Collector& Installed() {
  static SocialGift::Collector collector;
  return collector;
}

SocialGift::SocialGift(std::string a_name, std::string a_sku, int32_t a_quantity)
    : m_quantity(a_quantity), m_name(std::move(a_name)), m_sku(std::move(a_sku)) {}
SocialGift::SocialGift(std::string a_sku, int32_t a_quantity) : SocialGift("", std::move(a_sku), a_quantity) {}

Ref<SocialGift> SocialGift::CreateFromJSON(const Json& a_record) {
  const std::string name = a_record["giftName"].AsText().value_or("");
  const std::string sku = a_record["sku"].AsText().value_or("");
  const int32_t quantity = a_record["quantity"].AsInt().value_or(0);
  if (name.empty() || sku.empty() || quantity <= 0) return nullptr;
  return New<SocialGift>(name, sku, quantity);
}

bool SocialGift::AreEqual(const SocialGift* a_left, const SocialGift* a_right) {
  if (!a_left || !a_right) return a_left == a_right;
  return a_left->m_quantity == a_right->m_quantity && a_left->m_name == a_right->m_name &&
         a_left->m_sku == a_right->m_sku;
}

void SocialGift::SetCollector(Collector a_collector) {
  Installed() = std::move(a_collector);
}
void SocialGift::Collect(const SocialGift& a_gift, const std::string& a_reason) {
  if (Installed()) Installed()(a_gift, a_reason);
}

SocialGiftStats SocialGiftStats::CreateFromJSON(const Json& a_record) {
  const auto number = [&a_record](const char* a_name) { return a_record[a_name].AsInt().value_or(0); };
  return {.MaxQuantityReceived = number("maxReceivedQuantity"),
          .MaxQuantitySent = number("maxSentQuantity"),
          .NumReceived = number("receivedCount"),
          .NumSent = number("sentCount"),
          .QuantityReceived = number("receivedQuantity"),
          .QuantitySent = number("sentQuantity")};
}
SocialGiftStats SocialGiftStats::ModifyQuantityReceived(SocialGiftStats a_stats, int32_t a_amount) {
  const int64_t most = a_stats.MaxQuantityReceived > 0 ? a_stats.MaxQuantityReceived : INT32_MAX;
  const int64_t received = static_cast<int64_t>(a_stats.QuantityReceived) + a_amount;
  a_stats.QuantityReceived = static_cast<int32_t>(std::clamp<int64_t>(received, 0, most));
  return a_stats;
}
SocialGiftStats SocialGiftStats::ModifyNumSent(SocialGiftStats a_stats, int32_t a_amount) {
  const int64_t sent = static_cast<int64_t>(a_stats.NumSent) + a_amount;
  a_stats.NumSent = static_cast<int32_t>(std::clamp<int64_t>(sent, 0, INT32_MAX));
  return a_stats;
}

}  // namespace qorv
