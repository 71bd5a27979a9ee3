// Information about a product of an offer for the screens: its name and rarity, the unit or tower in its safe, and the
// amounts of money.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "simulation/economy/safes/SafeManager.h"
#include "store/catalog/Item.h"

namespace qorv {

class IItemDisplayProvider;
class TowerDataTemplate;
class UnitTemplate;

class DMOfferDisplayData {
 public:
  using Crystals = std::map<Enums::RARITY, int32_t>;
  struct CrystalDMInfo {
    Enums::FACTION Faction;
    Crystals m_crystals;
    int32_t m_totalCount = 0;
    void AddCrystal(Enums::RARITY a_rarity);
  };

  explicit DMOfferDisplayData(Product a_product);

  const Product& GetProduct() const { return m_product; }
  const IItemDisplayProvider* DisplayProvider() const { return m_displayProvider; }  // may be null
  std::string GetItemName() const;                                                   // empty for resources
  Enums::RARITY DisplayRarity() const;
  Enums::RARITY GetHighestRarity() const;  // the highest rarity of all contents
  SafeTemplate* GetSafe() const;           // null if the product is not a safe
  bool IsFreeItem() const;

  // Returns null if the product is not a crystal pack.
  const std::vector<int32_t>* GetCrystalGenerators() const;
  Crystals GetCrystalPacks() const;
  void GetCrystalPacksWithFaction(std::vector<CrystalDMInfo>& a_list) const;

  // Return the number of tokens and set a_unit or a_tower to their owner. If the safe contains no specific unit or
  // tower, return the amount of its last entry.
  int32_t GetUnit(Ref<UnitTemplate>& a_unit) const;
  int32_t GetTower(Ref<TowerDataTemplate>& a_tower) const;
  bool ContainsUnitOrTower() const;
  // Adds the safe's entries for random units or towers of a certain rarity, if they have an amount of their own.
  // Otherwise, the safe itself is shown.
  void GetGenericUnitsAndTowers(std::vector<Ref<SafeTemplate::LootEntry>>& a_list) const;
  static bool ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);
  static bool IsBlockOfTokens(const SafeTemplate::LootEntry& a_entry);
  static bool ContainsEpicUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);
  static bool ContainsLegendaryUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);

  // a_free: return the amount that is included for free, instead of the paid amount.
  int32_t GetTotalGold(bool a_free) const { return GetTotal(Enums::RTYPE::GOLD, a_free); }
  int32_t GetTotalTP(bool a_free) const { return GetTotal(Enums::RTYPE::TP, a_free); }
  int32_t GetTotalDust(bool a_free) const { return GetTotal(Enums::RTYPE::DUST, a_free); }
  int32_t GetTotal(Enums::RTYPE a_type, bool a_free) const;

 private:
  Product m_product;
  const IItemDisplayProvider* m_displayProvider;  // null if there is no creator for the product; owned by the store
};

}  // namespace qorv
