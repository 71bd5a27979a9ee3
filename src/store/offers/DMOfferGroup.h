// Offers that are shown, bought and switched on together: what one offer screen shows, and one entry of the shop. The
// catalog sets a group up by tags on its items, "grouptype-multiple" or "weight-3": a prefix that names the setting,
// then its value.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "simulation/game/SystemStatus.h"

namespace qorv {

class Item;
class LocalizationText;

class DMOfferGroup final : public Object {
  QORV_TYPE(DMOfferGroup, Object)
 public:
  using GroupType = DMOfferGroupType;

  static constexpr std::string_view GROUP_TYPE_TAG = "grouptype-";
  static constexpr std::string_view GROUP_ID_TAG = "groupid-";
  static constexpr std::string_view WEIGHT_TAG = "weight-";
  static constexpr std::string_view UI_TID_TAG = "uitag-";
  static constexpr std::string_view COMBO_TAG = "combination-";
  static constexpr std::string_view UI_STICKER_TAG = "uistickerkey-";

  // The first tag with the prefix, without any of its occurrences.
  static std::optional<std::string> GetTag(const Item* a_item, std::string_view a_prefix);
  static GroupType GetGroupType(const Item& a_item);
  static std::optional<std::string> GetGroupID(const Item& a_item);
  static int32_t GetWeight(const Item& a_item);  // in a random group
  static int32_t GetUITID(const Item& a_item);   // of a screen of its own; 0: that of the type
  static std::string GetCombo(const Item& a_item);
  static std::optional<std::string> GetUIStickerKey(const Item& a_item);  // in the section "DMStickers"

  explicit DMOfferGroup(std::string a_groupId);
  ~DMOfferGroup() override;

  const std::string& GroupId() const { return m_groupId; }  // empty for an offer that stands alone
  const std::vector<Ref<Item>>& DMOffers() const { return m_dmOffers; }
  GroupType OfferGroupType() const;

  void AddDMOffer(const Ref<Item>& a_item);  // in place of one with its SKU, at the end
  // Cards are shown in this order from now on.
  void SetDMOffers(std::vector<Ref<Item>> a_offers) { m_dmOffers = std::move(a_offers); }
  bool ContainsSKU(const std::string& a_sku) const { return GetItemWithSKU(a_sku) != nullptr; }
  Item* GetItemWithSKU(const std::string& a_sku) const;  // may be none

  int32_t GetUIPrefabTID() const;
  LocalizationText* GetCustomTitle() const;  // may be none
  Item* GetLowestExpireTime() const;         // the one that ends first
  float GetLowestTimeRemaining() const;      // seconds, by the device's clock
  bool IsExpired() const { return GetLowestTimeRemaining() <= 0; }

  // One purchase counts for the whole group.
  bool ContainsPurchasedOffer() const;
  void ItemPurchased(const Item& a_item);
  void CSRMarkUnpurchased() { m_purchased = false; }

  Item* PickRandomOffer() const;  // by weight; none for groups of another type

 private:
  std::vector<Ref<Item>> m_dmOffers;
  mutable GroupType m_offerType = GroupType::Invalid;  // read at the first question
  std::string m_groupId;
  mutable bool m_purchased = false;  // once it is known
};

}  // namespace qorv
