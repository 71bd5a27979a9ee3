// How a creator of goods shows them to the shop, to offers and to the newspaper.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"
#include "foundation/types/Enums.h"
#include "store/shop/QorvStoreItem.h"

namespace qorv {

struct ItemDisplayData {
  enum class Category : int32_t { TOKEN, CRYSTAL, RESOURCE, SAFE, NONE };
  int32_t Image = 0;  // a sprite template
  std::string Title;
  Category ItemCategory = Category::NONE;
};

class IItemDisplayProvider {
  QORV_INTERFACE(IItemDisplayProvider)
  virtual ~IItemDisplayProvider() = default;
  virtual const ItemDisplayData* GetItemDisplayData() const = 0;  // may be none
  virtual QorvStoreItem::ShopViewCategory ShopViewCategory() const = 0;
  virtual int32_t GetItemTemplateID() const = 0;
  virtual Enums::RARITY DisplayRarity() const = 0;
  virtual bool FreeInDMOffers() const { return false; }
};

}  // namespace qorv
