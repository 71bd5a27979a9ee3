// The templates of safes and crates, and the rewards of battles by player level.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "serialization/ETLAttributes.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;
class SafeData;
namespace ServerShared {
class RequirementList;
}

// How a safe is displayed when it is opened. All values from METEOR_STARTER on are meteors.
enum class SafePrefabType : int32_t {
  NONE,
  IRON,
  STEEL,
  GIANT,
  BATTLE,
  BATTLE_BIG,
  LEGENDARY,
  QUEST,
  MISSION,
  GUILD,
  WOODEN,
  WOODEN_TRAINING,
  BRONZE,
  SILVER,
  GOLD,
  DIAMOND,
  GOOTONIUM,
  METEOR_STARTER,
  METEOR_COMMON,
  METEOR_RARE,
  METEOR_EPIC,
  METEOR_LEGENDARY,
  METEOR_BIG_STARTER,
  METEOR_BIG_COMMON,
  METEOR_BIG_RARE,
  METEOR_BIG_EPIC,
  METEOR_BIG_LEGENDARY,
  METEOR_MILITARY,
  METEOR_ALIEN,
  METEOR_SCRAPPER,
  METEOR_TECH,
  METEOR_MUTANT,
  METEOR_BIG_MILITARY,
  METEOR_BIG_ALIEN,
  METEOR_BIG_SCRAPPER,
  METEOR_BIG_TECH,
  METEOR_BIG_MUTANT,
};
QORV_ENUM(SafePrefabType)

class SafeTemplate : public Object {
  QORV_TYPE(SafeTemplate, Object)
 public:
  using PrefabType = SafePrefabType;

  class LootEntry : public Object {
    QORV_TYPE(LootEntry, Object)
   public:
    LootEntry();
    ~LootEntry() override;
    int32_t m_lootTableID = 0;
    Ref<ServerShared::RequirementList> m_requirements;
    int32_t m_overrideAmount = 0;  // number of tokens; less than 1: determined by the loot amounts
    bool m_freeInDMOffer = false;
  };

  SafeTemplate();
  ~SafeTemplate() override;

  std::string DisplayNameKey() const;
  int32_t GetIcon() const { return m_spriteTID; }
  int32_t GetSmallIcon() const { return m_smallSpriteTID; }
  bool CanContainCrystals() const;
  std::vector<int32_t> GetPossibleCrystalSets() const;
  bool IsPvPSafe() const;
  bool IsMeteorSafe() const { return OpenSafePrefabType >= PrefabType::METEOR_STARTER; }

  int32_t TemplateID = 0;
  std::vector<Ref<LootEntry>> LootTableIDs;
  std::string DebugName;
  int32_t Level = 0;
  Enums::RARITY Rarity = Enums::RARITY::STARTER;
  Enums::FACTION Faction = Enums::FACTION::MILITARY;
  float m_lootAmountPercentage = 1.0f;
  int32_t m_lootAmountID = 1;        // less than 1: determined by rank and m_lootAmountCategory
  std::string m_lootAmountCategory;  // starts with "PvP" or "DEFENSE" for safes from PvP battles
  PrefabType OpenSafePrefabType = PrefabType::NONE;
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> Description;
  int32_t m_spriteTID = 0;
  int32_t m_smallSpriteTID = 0;
  int32_t m_prefabID = 0;
};

class CombatReward : public Object {
  QORV_TYPE(CombatReward, Object)
 public:
  int32_t m_Level = 0;
  std::vector<int32_t> m_starsReward = std::vector<int32_t>(4);
};

// The assets with the safes and the rewards of battles.
class SafeManifestContainer : public TemplateObject {
  QORV_TYPE(SafeManifestContainer, TemplateObject)
 public:
  std::vector<Ref<SafeTemplate>> m_templates;
};
class CombatRewardsManifestContainer : public TemplateObject {
  QORV_TYPE(CombatRewardsManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CombatReward>> CombatRewards;
};

class SafeManager : public ManagerOf<SafeManager>, public IETLGenerator {
  QORV_TYPE(SafeManager, CoreManager)
 public:
  static constexpr int32_t SAFE_MANIFEST_TID = 1940921804;
  static constexpr int32_t COMBAT_REWARDS_MANIFEST_TID = 329486756;

  // In both manifests the first of several entries with the same key is used.
  class SafeManifest : public CoreManifest {
    QORV_TYPE(SafeManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<SafeTemplate>> SafeTemplates;
    std::optional<std::map<int32_t, Ref<SafeTemplate>>> SafeDictionary;
  };
  class CombatRewardsManifest : public CoreManifest {
    QORV_TYPE(CombatRewardsManifest, CoreManifest)
   public:
    using CombatReward = qorv::CombatReward;
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<CombatReward>> CombatRewards;
    std::map<int32_t, Ref<CombatReward>> CombatRewardDictionary;
  };

  SafeManager();
  ~SafeManager() override;
  void InitializeManager() override;

  SafeTemplate* GetSafeTemplate(int32_t a_safeID) const;  // may return null
  static SafeTemplate* Find(int32_t a_safeID) { return Get().GetSafeTemplate(a_safeID); }
  SafeTemplate* GetSafeByName(std::string_view a_name) const;
  std::vector<Ref<SafeData>> GetSafesAtBand(int32_t a_bandID) const;
  int32_t GetCombatReward(int32_t a_playerLevel, int32_t a_stars) const;  // 0 if there is no entry
  std::vector<Ref<Object>> GetETLObjects() override;

  Ref<SafeManifest> Manifest;
  Ref<CombatRewardsManifest> CombatRewardManifest;
};

}  // namespace qorv
