// What an entry of a safe says before it is opened: tokens of a certain unit or tower, or a block of any. Every screen
// that announces a reward shows them with these rows.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

class DMDisplayEntry;
class LocalizationText;
class SceneObject;
class TokenRewardEntry;
class TowerDataTemplate;
class UnitTemplate;

struct RewardToken {
  RewardToken(const SafeTemplate& a_safe, const SafeTemplate::LootEntry& a_entry);
  ~RewardToken();

  // The entry stands for one unit or tower.
  explicit operator bool() const { return unit || tower; }
  // None without a template for rows.
  TokenRewardEntry* AddRow(int32_t a_rowTID, SceneObject* a_parent, LocalizationText* a_name = nullptr) const;

  // A block of any units or towers of a rarity, in a number of its own.
  static bool IsBlock(const SafeTemplate::LootEntry& a_entry);
  static DMDisplayEntry* AddBlock(const SafeTemplate::LootEntry& a_entry, int32_t a_rowTID, SceneObject* a_parent,
                                  TokenSize a_size);

  // A view of the first entry that stands for tokens; false when none does.
  struct Views {
    int32_t rowTID = 0;
    int32_t blockTID = 0;
    SceneObject* parent = nullptr;
    TokenSize size = {};
    float scale = 1;
  };
  static bool AddFirst(const SafeTemplate& a_safe, const Views& a_views);

  Ref<UnitTemplate> unit;
  Ref<TowerDataTemplate> tower;
  int32_t quantity = 0;
};

}  // namespace qorv
