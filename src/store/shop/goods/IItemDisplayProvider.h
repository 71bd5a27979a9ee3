// How a creator of goods shows them to the shop, to offers, to the mailbox and to the newspaper.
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
  int32_t Image = 0;  // a sprite template
  std::string Title;
  Category ItemCategory = Category::NONE;
  int32_t PvPBand = 0;  // whose loot a safe has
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

// Of goods that are several things.
class IItemPackDisplayProvider {
  QORV_INTERFACE(IItemPackDisplayProvider)
  virtual ~IItemPackDisplayProvider() = default;
  virtual int32_t GetUniqueItemQuantity() const = 0;
  virtual const std::vector<int32_t>& GetUniqueItemTemplateIDs() const = 0;
};

}  // namespace qorv
