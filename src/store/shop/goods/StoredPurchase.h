// What was bought and waits in the storage: how the mailbox shows it, and how it is collected there.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalAttributeData;
class LootTableRewards;
class StorageItem;

struct StoredPurchase {
  using RewardHandler = std::function<void(LootTableRewards*)>;  // none: it is still there

  // The game server opens it; what comes is granted, and the item leaves the storage.
  static void CollectItem(const Ref<StorageItem>& a_item, RewardHandler a_rewardsRetrieved);

  static int32_t GetIcon(const StorageItem& a_item);
  static std::string GetName(const StorageItem& a_item);
  static Enums::RARITY GetRarity(const StorageItem& a_item);

  // Crystals as goods.
  static void AddCrystals(const std::vector<Ref<CrystalAttributeData>>& a_crystals);
  static Ref<LootTableRewards> AsRewards(const std::vector<Ref<CrystalAttributeData>>& a_crystals);
};

}  // namespace qorv
