// Interfaces of creators that provide the data for displaying their goods in the shop, in offers, in the mailbox and in
// the news.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Object.h"
#include "foundation/types/Enums.h"
#include "store/shop/shelves/QorvStoreItem.h"

namespace qorv {

struct ItemDisplayData {
  enum class Category : int32_t { TOKEN, CRYSTAL, RESOURCE, SAFE, NONE };
  int32_t Image = 0;  // template id of the sprite
  std::string Title;
  Category ItemCategory = Category::NONE;
  int32_t PvPBand = 0;  // band that determines the loot of a safe
};

class IItemDisplayProvider {
  QORV_INTERFACE(IItemDisplayProvider)
  virtual ~IItemDisplayProvider() = default;
  virtual std::optional<ItemDisplayData> GetItemDisplayData() const = 0;
  virtual QorvStoreItem::ShopViewCategory ShopViewCategory() const = 0;
  virtual int32_t GetItemTemplateID() const = 0;
  virtual Enums::RARITY DisplayRarity() const = 0;
  virtual bool FreeInDMOffers() const { return false; }
};

class ITokenDisplayProvider {
  QORV_INTERFACE(ITokenDisplayProvider)
  virtual ~ITokenDisplayProvider() = default;
  virtual Enums::FACTION Faction() const = 0;
};

// For products that contain several items.
class IItemPackDisplayProvider {
  QORV_INTERFACE(IItemPackDisplayProvider)
  virtual ~IItemPackDisplayProvider() = default;
  virtual int32_t GetUniqueItemQuantity() const = 0;
  virtual const std::vector<int32_t>& GetUniqueItemTemplateIDs() const = 0;
};

}  // namespace qorv
