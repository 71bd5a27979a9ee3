// Purchased goods that are stored until the player collects them: their display in the mailbox, and collecting them.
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
  // Receives null if collecting failed and the item is still stored.
  using RewardHandler = std::function<void(LootTableRewards*)>;

  // Asks the game server to open the item. Then grants the rewards and removes the item from the storage.
  static void CollectItem(const Ref<StorageItem>& a_item, RewardHandler a_rewardsRetrieved);

  static int32_t GetIcon(const StorageItem& a_item);
  static std::string GetName(const StorageItem& a_item);
  static Enums::RARITY GetRarity(const StorageItem& a_item);

  // Add crystals to the player's inventory, or convert them to rewards.
  static void AddCrystals(const std::vector<Ref<CrystalAttributeData>>& a_crystals);
  static Ref<LootTableRewards> AsRewards(const std::vector<Ref<CrystalAttributeData>>& a_crystals);
};

}  // namespace qorv
