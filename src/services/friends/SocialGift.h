// A small gift from a friend, or one that the game grants in return for sending gifts: a quantity of a store item,
// named by its SKU. The friend service counts gifts by kind.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Json;

class SocialGift final : public Object {
  QORV_TYPE(SocialGift, Object)
 public:
  // Grants the contents of a gift. a_reason says where it comes from, for example "ReceiveSocialGift".
  using Collector = std::function<void(const SocialGift& a_gift, const std::string& a_reason)>;

  SocialGift(std::string a_name, std::string a_sku, int32_t a_quantity);
  SocialGift(std::string a_sku, int32_t a_quantity);            // without a kind
  static Ref<SocialGift> CreateFromJSON(const Json& a_record);  // null if the record is incomplete

  int32_t Quantity() const { return m_quantity; }
  const std::string& Name() const { return m_name; }  // the kind of gift; may be empty
  const std::string& SKU() const { return m_sku; }
  static bool AreEqual(const SocialGift* a_left, const SocialGift* a_right);

  // Gifts that are collected while no collector is set are lost.
  static void SetCollector(Collector a_collector);
  static void Collect(const SocialGift& a_gift, const std::string& a_reason);
  void Collect(const std::string& a_reason) const { Collect(*this, a_reason); }

 private:
  int32_t m_quantity = 0;
  std::string m_name;
  std::string m_sku;
};

// How many gifts of one kind the player has sent and received, and the limits.
struct SocialGiftStats {
  QORV_STRUCT(SocialGiftStats)
  int32_t MaxQuantityReceived = 0;  // 0: no limit
  int32_t MaxQuantitySent = 0;
  int32_t NumReceived = 0;  // number of gifts, regardless of their quantities
  int32_t NumSent = 0;
  int32_t QuantityReceived = 0;
  int32_t QuantitySent = 0;

  static SocialGiftStats CreateFromJSON(const Json& a_record);
  using Modification = SocialGiftStats (*)(SocialGiftStats a_stats, int32_t a_amount);
  static SocialGiftStats ModifyQuantityReceived(SocialGiftStats a_stats, int32_t a_amount);
  static SocialGiftStats ModifyNumSent(SocialGiftStats a_stats, int32_t a_amount);
  bool operator==(const SocialGiftStats&) const = default;
};

}  // namespace qorv
