// Previews the tokens in one loot entry of a safe: those of a specific unit or tower, or a block of random ones. Adds
// the rows that show them.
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

  // Whether the entry gives tokens of a specific unit or tower.
  explicit operator bool() const { return unit || tower; }
  // Returns null if a_rowTID is 0.
  TokenRewardEntry* AddRow(int32_t a_rowTID, SceneObject* a_parent, LocalizationText* a_name = nullptr) const;

  // A block is a fixed number of tokens for random units or towers.
  static bool IsBlock(const SafeTemplate::LootEntry& a_entry);
  static DMDisplayEntry* AddBlock(const SafeTemplate::LootEntry& a_entry, int32_t a_rowTID, SceneObject* a_parent,
                                  TokenSize a_size);

  // Parameters of AddFirst.
  struct Views {
    int32_t rowTID = 0;
    int32_t blockTID = 0;
    SceneObject* parent = nullptr;
    TokenSize size = {};
    float scale = 1;
  };
  // Adds a row for the first entry that gives tokens. Returns false if there is none.
  static bool AddFirst(const SafeTemplate& a_safe, const Views& a_views);

  Ref<UnitTemplate> unit;
  Ref<TowerDataTemplate> tower;
  int32_t quantity = 0;
};

}  // namespace qorv
