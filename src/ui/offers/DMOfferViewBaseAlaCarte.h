// Shows the base offer of DMOfferUIAlaCarte together with all selected extras. Rebuilt after each change of the
// selection, except for the large unit or tower.
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/safes/SafeManager.h"
#include "store/offers/DMOfferDisplayData.h"
#include "ui/offers/DMOfferView.h"

namespace qorv {

class DMDisplayEntry;
class DMOfferUIAlaCarte;
class TowerDataTemplate;
class UnitTemplate;
struct Product;

class DMOfferViewBaseAlaCarte final : public DMOfferView {
  QORV_TYPE(DMOfferViewBaseAlaCarte, DMOfferView)
 public:
  static constexpr Enums::RARITY HIGH_RARITY = Enums::RARITY::EPIC;

  DMOfferViewBaseAlaCarte();
  ~DMOfferViewBaseAlaCarte() override;

  void Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) override;
  void ItemPurchased(bool /*a_success*/) override {}

  const std::string& ComboString() const { return m_comboString; }
  Enums::RARITY OfferRarity() const { return m_offerRarity; }
  const Ref<UnitTemplate>& Unit() const { return m_unit; }
  const Ref<TowerDataTemplate>& Tower() const { return m_tower; }
  bool IsUnit() const { return m_isUnit; }
  bool IsTower() const { return m_isTower; }
  int32_t TotalGold() const { return m_totalGold; }

 private:
  struct Money;

  void ClearOffer();
  void CreateDisplays(const std::vector<Product>& a_products, bool a_isBaseOffer);
  int32_t ShowFirstUnitOrTower(const DMOfferDisplayData& a_data, bool a_isBaseOffer);
  void ShowCrystals(const std::vector<DMOfferDisplayData::CrystalDMInfo>& a_packs, bool a_isBaseOffer);
  bool ShowMoney(const DMOfferDisplayData& a_data, const Money& a_money, bool a_isBaseOffer);
  Enums::RARITY ShowTokens(bool a_isBaseOffer);
  void FanOutTokens();
  DMDisplayEntry* Create(int32_t a_tid, const Ref<SceneObject>& a_parent, std::vector<Ref<DMDisplayEntry>>& a_list);
  const Ref<SceneObject>& GetParentForTokenEntry(const SafeTemplate::LootEntry& a_entry) const;

  // Set by the .tree file.
  int32_t m_alaCarteOfferDisplayEntryTID = 0;
  int32_t m_tokenStackDisplayTID = 0;
  int32_t m_safeDisplayTID = 0;
  Ref<DMDisplayEntry> m_baseTokenDisplay;
  Ref<SceneObject> m_singleArtifactParent;
  float m_singleArtifactRotationScale = 7.5f;  // degrees between two tokens
  Ref<SceneObject> m_safeParent;
  Ref<SceneObject> m_tokenDisplayParentLowRarity;
  Ref<SceneObject> m_tokenDisplayParentHighRarity;
  Ref<SceneObject> m_resourceDisplayParent;
  Ref<SceneObject> m_goldParent;
  Ref<Picture> m_backgroundTitlePanel;
  Ref<LocalizedText> m_titleText;

  std::vector<Ref<DMDisplayEntry>> m_displayEntries;
  std::vector<Ref<DMDisplayEntry>> m_tokenEntries;
  std::vector<Ref<SafeTemplate::LootEntry>> m_tokenLootEntries;
  std::string m_comboString;
  Enums::RARITY m_offerRarity = Enums::RARITY::COMMON;
  Ref<DMOfferUIAlaCarte> m_alaCarteParent;
  Ref<UnitTemplate> m_unit;
  Ref<TowerDataTemplate> m_tower;
  bool m_isUnit = false;
  bool m_isTower = false;
  int32_t m_totalGold = 0;
  int32_t m_totalDust = 0;
  Ref<DMDisplayEntry> m_goldDisplay;
  Ref<DMDisplayEntry> m_dustDisplay;
};

}  // namespace qorv
