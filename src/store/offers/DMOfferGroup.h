// A group of offers that are shown and enabled together, and of which the player can buy one. A group corresponds to
// one offer screen and one entry in the shop. The catalog defines groups with tags on items, such as
// "grouptype-multiple" or "weight-3": a prefix for the setting, followed by its value.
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

  // Returns the value of the first tag with that prefix.
  static std::optional<std::string> GetTag(const Item* a_item, std::string_view a_prefix);
  static GroupType GetGroupType(const Item& a_item);
  static std::optional<std::string> GetGroupID(const Item& a_item);
  static int32_t GetWeight(const Item& a_item);  // relative probability in a random group
  // Template id of a special screen; 0: the default screen for the group type.
  static int32_t GetUITID(const Item& a_item);
  static std::string GetCombo(const Item& a_item);
  static std::optional<std::string> GetUIStickerKey(const Item& a_item);  // key in the text table "DMStickers"

  explicit DMOfferGroup(std::string a_groupId);
  ~DMOfferGroup() override;

  const std::string& GroupId() const { return m_groupId; }  // empty if the offer does not belong to a group
  const std::vector<Ref<Item>>& DMOffers() const { return m_dmOffers; }
  GroupType OfferGroupType() const;

  void AddDMOffer(const Ref<Item>& a_item);  // replaces an offer with the same SKU; the new offer is added at the end
  void Refresh();                            // replaces the offers by those of the current catalog
  // Also changes the order of the cards on the screen.
  void SetDMOffers(std::vector<Ref<Item>> a_offers) { m_dmOffers = std::move(a_offers); }
  bool ContainsSKU(const std::string& a_sku) const { return GetItemWithSKU(a_sku) != nullptr; }
  Item* GetItemWithSKU(const std::string& a_sku) const;  // may be null

  int32_t GetUIPrefabTID() const;
  LocalizationText* GetCustomTitle() const;  // may be null
  Item* GetLowestExpireTime() const;         // the offer that expires first
  float GetLowestTimeRemaining() const;      // seconds, based on the device's clock
  bool IsExpired() const { return GetLowestTimeRemaining() <= 0; }

  // Buying one offer marks the whole group as purchased.
  bool ContainsPurchasedOffer() const;
  void ItemPurchased(const Item& a_item);
  void CSRMarkUnpurchased() { m_purchased = false; }

  Item* PickRandomOffer() const;  // uses the weights; null if the type of the group is not Random

 private:
  std::vector<Ref<Item>> m_dmOffers;
  mutable GroupType m_offerType = GroupType::Invalid;  // determined on the first call of OfferGroupType
  std::string m_groupId;
  mutable bool m_purchased = false;  // cached; never reset to false automatically
};

}  // namespace qorv
