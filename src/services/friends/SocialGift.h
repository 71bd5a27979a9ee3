// A small gift from a friend, or one that the game gives for a gift: so many of what the store knows by a SKU. The
// friend service counts them for each kind.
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
  // Hands over what the gift brings; the text tells for what.
  using Collector = std::function<void(const SocialGift& a_gift, const std::string& a_reason)>;

  SocialGift(std::string a_name, std::string a_sku, int32_t a_quantity);
  SocialGift(std::string a_sku, int32_t a_quantity);            // of no kind
  static Ref<SocialGift> CreateFromJSON(const Json& a_record);  // none when it brings nothing

  int32_t Quantity() const { return m_quantity; }
  const std::string& Name() const { return m_name; }  // of its kind; may be empty
  const std::string& SKU() const { return m_sku; }
  static bool AreEqual(const SocialGift* a_left, const SocialGift* a_right);

  // Without a collector gifts are lost.
  static void SetCollector(Collector a_collector);
  static void Collect(const SocialGift& a_gift, const std::string& a_reason);
  void Collect(const std::string& a_reason) const { Collect(*this, a_reason); }

 private:
  int32_t m_quantity = 0;
  std::string m_name;
  std::string m_sku;
};

// How much of one kind of gift the player has sent and received, and how much he may.
struct SocialGiftStats {
  QORV_STRUCT(SocialGiftStats)
  int32_t MaxQuantityReceived = 0;  // 0: as much as there is
  int32_t MaxQuantitySent = 0;
  int32_t NumReceived = 0;  // gifts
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
