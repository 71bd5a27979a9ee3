// The free item that the player gets after selecting all extras of an offer, with a progress mark for each extra.
#pragma once

#include <vector>

#include "ui/offers/DMOfferView.h"

namespace qorv {

class DMDisplayEntry;
class DMOfferUIAlaCarte;
class Toggle;

class DMOfferAlacarteFreeView final : public DMOfferView {
  QORV_TYPE(DMOfferAlacarteFreeView, DMOfferView)
 public:
  DMOfferAlacarteFreeView();
  ~DMOfferAlacarteFreeView() override;

  void Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) override;
  void ItemPurchased(bool /*a_success*/) override {}
  void ShowTotalToggles(int32_t a_total);
  void ToggleItem(bool a_toggled);
  void ToggleMainCheck(bool a_toggled);

 private:
  // Set by the .tree file.
  std::vector<Ref<Toggle>> m_progressToggles;
  Ref<Toggle> m_mainToggle;
  Ref<DMDisplayEntry> m_displayEntry;

  int32_t m_totalToggles = 0;  // number of extras
  int32_t m_toggleIndex = 0;   // number of selected extras
  Ref<DMOfferUIAlaCarte> m_alacarteParent;
};

}  // namespace qorv
