// Provides loot tables, loot amounts and the settings of loot histories.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableTemplate.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

// The assets with the loot.
class LootManifestContainer : public TemplateObject {
  QORV_TYPE(LootManifestContainer, TemplateObject)
 public:
  std::vector<Ref<LootTableTemplate>> LootTemplates;
};
class GeneratedLootManifestContainer : public TemplateObject {
  QORV_TYPE(GeneratedLootManifestContainer, TemplateObject)
 public:
  std::vector<Ref<GeneratedLootTableTemplate>> LootTemplates;
};
class LootAmountsManifestContainer : public TemplateObject {
  QORV_TYPE(LootAmountsManifestContainer, TemplateObject)
 public:
  std::vector<Ref<LootAmountsTemplate>> AmountTemplates;
};
class LootHistoryManifestContainer : public TemplateObject {
  QORV_TYPE(LootHistoryManifestContainer, TemplateObject)
 public:
  std::vector<Ref<LootHistoryTemplate>> Templates;
};

class LootManager : public ManagerOf<LootManager> {
  QORV_TYPE(LootManager, CoreManager)
 public:
  static constexpr int32_t LOOT_MANIFEST_TID = 1506576570;
  static constexpr int32_t GENERATED_LOOT_MANIFEST_TID = 2120447002;
  static constexpr int32_t LOOT_AMOUNTS_MANIFEST_TID = 503621688;
  static constexpr int32_t LOOT_HISTORY_MANIFEST_TID = 211944681;

  // OnPostLoad creates the dictionaries. Of loot tables or amounts with the same id the first one is used. Duplicate
  // generated tables or histories throw.
  class LootManifest : public CoreManifest {
    QORV_TYPE(LootManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<LootTableTemplate>> LootTemplates;
    std::optional<std::map<int32_t, Ref<LootTableTemplate>>> LootDictionary;
  };
  class GeneratedLootManifest : public CoreManifest {
    QORV_TYPE(GeneratedLootManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<GeneratedLootTableTemplate>> LootTemplates;
    std::optional<std::map<int32_t, Ref<GeneratedLootTableTemplate>>> LootDictionary;
  };
  class LootAmountsManifest : public CoreManifest {
    QORV_TYPE(LootAmountsManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<LootAmountsTemplate>> AmountTemplates;
    std::optional<std::map<int32_t, Ref<LootAmountsTemplate>>> LootAmountsDictionary;
  };
  class LootHistoryManifest : public CoreManifest {
    QORV_TYPE(LootHistoryManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<LootHistoryTemplate>> Templates;
    std::optional<std::map<std::string, Ref<LootHistoryTemplate>, std::less<>>> LootHistoryDictionary;
  };

  LootManager();
  ~LootManager() override;
  void InitializeManager() override;

  // These return null if nothing is found.
  LootTableTemplate* FindLoot(int32_t a_nTemplateID) const;
  static LootTableTemplate* Find(int32_t a_id) { return Get().FindLoot(a_id); }
  LootAmountsTemplate* GetLootAmounts(int32_t a_templateID) const;
  // Falls back to the next higher level.
  LootAmountsTemplate* GetLootAmounts(int32_t a_rank, std::string_view a_category) const;
  GeneratedLootTableTemplate* GetGeneratedLootTable(int32_t a_templateID) const;
  LootHistoryTemplate* GetHistoryTemplate(std::string_view a_name) const;

  Ref<LootManifest> LootTables;
  Ref<GeneratedLootManifest> GeneratedLootTables;
  Ref<LootAmountsManifest> AmountsManifest;
  Ref<LootHistoryManifest> HistoryManifest;
};

}  // namespace qorv
