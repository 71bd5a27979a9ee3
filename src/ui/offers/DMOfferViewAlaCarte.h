// A card for an extra on DMOfferUIAlaCarte. Shows only what the extra adds to the base offer.
#pragma once

#include <string>
#include <vector>

#include "ui/offers/DMOfferView.h"

namespace qorv {

class DMDisplayEntry;
class DMOfferDisplayData;
class DMOfferUIAlaCarte;
class Toggle;
struct Product;

class DMOfferViewAlaCarte final : public DMOfferView {
  QORV_TYPE(DMOfferViewAlaCarte, DMOfferView)
 public:
  DMOfferViewAlaCarte();
  ~DMOfferViewAlaCarte() override;

  void Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) override;
  void ItemPurchased(bool /*a_success*/) override {}
  Enums::RARITY GetHighestRarity() const override;  // ignores the products of the base offer
  const std::string& ComboString() const { return m_comboString; }
  const std::vector<Ref<DMDisplayEntry>>& Entries() const { return m_displayEntries; }

  void OnToggleOffer(bool a_on);
  void Animator_ToggleOffer();
  void LockButtons(bool a_lock);
  void PlayTutorialPressedAnimation();
  void StopTutorialPressedAnimation();  // otherwise it would be repeated each time the card is shown again

 private:
  DMDisplayEntry* CreateDisplayEntry(bool a_tokenStack);
  void ShowCrystals(const DMOfferDisplayData& a_data);
  void ShowMoney(const DMOfferDisplayData& a_data);
  void ShowBackground(bool a_on);

  // Set by the .tree file.
  int32_t m_alaCarteOfferDisplayEntryTID = 0;
  int32_t m_tokenStackDisplayTID = 0;
  Ref<SceneObject> m_displayItemParent;
  Ref<Toggle> m_selectedToggle;
  Ref<Picture> m_factionIcon;

  std::vector<Ref<DMDisplayEntry>> m_displayEntries;
  std::vector<Product> m_products;
  Ref<DMOfferUIAlaCarte> m_alaCarteParent;
  std::string m_comboString;
};

}  // namespace qorv
