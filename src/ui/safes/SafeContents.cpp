#include "ui/safes/SafeContents.h"

#include <algorithm>
#include <map>

#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/safes/MeteorResetPopup.h"

namespace qorv {

constexpr int32_t c_goldTable = 1;
constexpr int32_t c_tpTable = 2;
constexpr int32_t c_dustTable = 3;

static const LootTableTemplate* FindTable(int32_t a_id) {
  const LootTableTemplate* table = LootManager::Find(a_id);
  return table && table->Entries && !table->Entries->Options.empty() ? table : nullptr;
}

SafeContents::SafeContents(const SafeTemplate& a_safe, const LootAmountsTemplate& a_amounts)
    : total(a_amounts.m_totalTokens + a_amounts.m_crystals) {
  // By the lowest rarity that a loot table can give: the number of tables without an amount of their own, and the
  // tokens of the tables that have one. Meteors ignore these amounts.
  std::map<Enums::RARITY, int32_t> tables;
  std::map<Enums::RARITY, int32_t> overrides;
  for (const Ref<SafeTemplate::LootEntry>& entry : a_safe.LootTableIDs) {
    if (!entry) continue;
    const int32_t amount = std::max(0, entry->m_overrideAmount);
    if (entry->m_lootTableID == c_goldTable) {
      gold = amount;
    } else if (entry->m_lootTableID == c_tpTable) {
      tp = amount;
    } else if (entry->m_lootTableID == c_dustTable) {
      dust = amount;
    } else if (const LootTableTemplate* table = FindTable(entry->m_lootTableID)) {
      const Enums::RARITY rarity = table->Entries->GetLowestPossibleRarity();
      if (a_amounts.m_crystals > 0 || amount < 1) {
        ++tables[rarity];
      } else {
        overrides[rarity] += amount;
        total += amount;
      }
    }
  }
  const auto minimum = [&](int32_t a_promised, Enums::RARITY a_rarity) {
    const auto found = tables.find(a_rarity);
    const int32_t fromTables = found == tables.end() ? 0 : std::max(found->second, a_promised + a_amounts.m_crystals);
    return overrides[a_rarity] + fromTables;
  };
  rare = minimum(a_amounts.m_rareTokens, Enums::RARITY::RARE);
  epic = minimum(a_amounts.m_epicTokens, Enums::RARITY::EPIC);
  legendary = minimum(a_amounts.m_legendaryTokens, Enums::RARITY::LEGENDARY);
}

LootAmountsTemplate* SafeContents::AmountsOf(const SafeTemplate& a_safe) {
  const LootManager& loot = LootManager::Get();
  if (a_safe.m_lootAmountID >= 1) return loot.GetLootAmounts(a_safe.m_lootAmountID);
  const PlayerData* player = PlayerData::Current();
  return player ? loot.GetLootAmounts(player->PvP->CurrentBandID(), a_safe.m_lootAmountCategory) : nullptr;
}

int32_t SafeContents::FixedAmount(const SafeTemplate& a_safe) {
  const LootAmountsTemplate* amounts = AmountsOf(a_safe);
  if (!amounts) return 0;
  const SafeContents extra(a_safe, *amounts);
  if (extra.total > 0) return 0;
  using enum Enums::RTYPE;
  const std::vector<int32_t> gold = amounts->GetResourceRange(GOLD), tp = amounts->GetResourceRange(TP),
                             dust = amounts->GetResourceRange(DUST);
  const int32_t most = extra.gold + extra.tp + extra.dust + gold[1] + tp[1] + dust[1];
  for (const int32_t least : {gold[0] + extra.gold, dust[0] + extra.dust, tp[0] + extra.tp}) {
    if (least > 0 && least == most) return least;
  }
  return 0;
}

static bool IsOfTheDay(const ResAddCrystal* a_result) {
  if (!a_result) return false;
  const ClientGeneratorInformation* generator =
      CrystalAttributeManager::Get().GetClientGenerator(a_result->m_generatorID);
  return generator && (generator->SlotTable == MeteorResetPopup::DailyArtifactTableNameA ||
                       generator->SlotTable == MeteorResetPopup::DailyArtifactTableNameB);
}

bool SafeContents::ContainsDOTWCrystals(const SafeTemplate& a_safe, const LootAmountsTemplate& a_amounts) {
  if (a_amounts.m_crystals <= 0) return false;
  for (const Ref<SafeTemplate::LootEntry>& entry : a_safe.LootTableIDs) {
    const LootTableTemplate* table = entry ? FindTable(entry->m_lootTableID) : nullptr;
    if (!table) continue;
    for (const Ref<RandomPairLootResultList>& pair : table->Entries->Options) {
      if (!pair || !pair->Option || pair->Weight <= 0) continue;
      for (int32_t i = 0; i < pair->Option->GetResultCount(); ++i) {
        if (IsOfTheDay(As<ResAddCrystal>(pair->Option->GetResult(i)))) return true;
      }
    }
  }
  return false;
}

// --- Lines ---

static void ShowLine(const Ref<LocalizedText>& a_text, bool a_isShown) {
  if (a_text && a_text->Owner().Parent()) UIUtils::SetActive(Ref(a_text->Owner().Parent()), a_isShown);
}

bool SafeContents::IsLineShown(const Ref<LocalizedText>& a_text) {
  return a_text && a_text->Owner().Parent() && a_text->Owner().Parent()->Active();
}

void SafeContents::ShowRange(const Ref<LocalizedText>& a_text, const LootAmountsTemplate& a_amounts,
                             Enums::RTYPE a_type, int32_t a_extra) {
  const std::vector<int32_t> range = a_amounts.GetResourceRange(a_type);
  const int32_t least = a_extra + range[0];
  const int32_t most = a_extra + range[1];
  ShowLine(a_text, least >= 0 && most > 0);
  if (least == most) {
    LocSettings::Current().SetAsNumberText(a_text, least, false);
  } else {
    LocSettings::Current().SetAsNumberRangeText(a_text, least, most);
  }
}

// The number is in a separate label, so the localized text cannot choose between singular and plural itself.
void SafeContents::ShowUnit(const Ref<LocalizedText>& a_text, bool a_isMeteor, int32_t a_total) {
  const QorvUISettings& texts = GameSettings::Screens();
  if (a_total == 1) {
    UIUtils::SetText(a_text, New<LocalizationText>("Screens", a_isMeteor ? "CrystalOfMeteor" : "TokenOfSafe"));
  } else {
    UIUtils::SetText(a_text, a_isMeteor ? texts.ArtifactText() : texts.TokenText());
  }
}

void SafeContents::ShowCount(const Ref<LocalizedText>& a_text, int32_t a_value, bool a_isAllowed) {
  const bool isShown = a_isAllowed && a_value > 0;
  ShowLine(a_text, isShown);
  if (isShown) UIUtils::SetMadlibArgs(a_text, LocSettings::GENERIC_NUMBER_MADLIB, a_value, true);
}

}  // namespace qorv
