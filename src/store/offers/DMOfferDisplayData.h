// What the screens tell of a product of an offer: its name, the unit or tower that its safe holds, how much money it
// is, and how rare.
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
  const IItemDisplayProvider* DisplayProvider() const { return m_displayProvider; }  // may be none
  std::string GetItemName() const;                                                   // resources have none
  Enums::RARITY DisplayRarity() const;
  Enums::RARITY GetHighestRarity() const;  // of all that it holds
  SafeTemplate* GetSafe() const;           // none for other products
  bool IsFreeItem() const;

  // None for what is no pack of crystals.
  const std::vector<int32_t>* GetCrystalGenerators() const;
  Crystals GetCrystalPacks() const;
  void GetCrystalPacksWithFaction(std::vector<CrystalDMInfo>& a_list) const;

  // The tokens, and whose they are. When the safe holds none of a certain unit, those of its last entry.
  int32_t GetUnit(Ref<UnitTemplate>& a_unit) const;
  int32_t GetTower(Ref<TowerDataTemplate>& a_tower) const;
  bool ContainsUnitOrTower() const;
  // Adds the safe's entries that stand for any unit or tower of a rarity, in a number of their own. Without one it is
  // the safe that is shown.
  void GetGenericUnitsAndTowers(std::vector<Ref<SafeTemplate::LootEntry>>& a_list) const;
  static bool ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);
  static bool IsBlockOfTokens(const SafeTemplate::LootEntry& a_entry);
  static bool ContainsEpicUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);
  static bool ContainsLegendaryUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);

  // What is paid for, or what comes on top.
  int32_t GetTotalGold(bool a_free) const { return GetTotal(Enums::RTYPE::GOLD, a_free); }
  int32_t GetTotalTP(bool a_free) const { return GetTotal(Enums::RTYPE::TP, a_free); }
  int32_t GetTotalDust(bool a_free) const { return GetTotal(Enums::RTYPE::DUST, a_free); }
  int32_t GetTotal(Enums::RTYPE a_type, bool a_free) const;

 private:
  Product m_product;
  const IItemDisplayProvider* m_displayProvider;  // none for what nobody makes; the store keeps it
};

}  // namespace qorv
