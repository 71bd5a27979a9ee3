// A card for one pack on DMOfferUIMulti: its unit or tower, safes and gold. Its button opens the details, where the
// pack can be bought.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "store/offers/DMOfferSettings.h"
#include "ui/offers/DMOfferView.h"

namespace qorv {

class Button;
class DMDisplayEntry;
class Shadow;
struct Product;

class DMOfferViewMulti final : public DMOfferView {
  QORV_TYPE(DMOfferViewMulti, DMOfferView)
 public:
  using PackValue = qorv::PackValue;
  static constexpr const char* STICKER_LOCALIZATION_TABLE = "DMStickers";

  DMOfferViewMulti();
  ~DMOfferViewMulti() override;

  using DMOfferView::Init;
  void Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent, PackValue a_packValue);
  void Init(const std::vector<Product>& a_products, PackValue a_packValue, const std::string& a_stickerKey);
  void ItemPurchased(bool /*a_success*/) override {}
  Enums::RARITY Rarity() const { return m_rarity; }

  void OnViewButton();
  void LockButtons(bool a_lock);
  void AnimateClose();
  void Clear();

 private:
  DMDisplayEntry* CreateEntry(int32_t a_tid, const Ref<SceneObject>& a_parent);
  void ShowGold(int32_t a_amount);

  // Set by the .tree file.
  Ref<LocalizedText> m_titleText;
  Ref<DMDisplayEntry> m_baseUnitDisplay;
  int32_t m_safeDisplayTID = 0;
  int32_t m_goldDisplayTID = 0;
  Ref<SceneObject> m_safeParent;
  Ref<SceneObject> m_goldParent;
  Ref<Button> m_viewButton;
  Ref<Picture> m_backgroundImage;
  Ref<Picture> m_backgroundGradient;
  Ref<Shadow> m_titleTextOutline;
  Ref<Picture> m_titlePanelImage;
  Ref<LocalizedText> m_descriptionText;
  Ref<SceneObject> m_stickerObject;
  Ref<LocalizedText> m_stickerText;
  Ref<Picture> m_glowImage;

  std::vector<Ref<DMDisplayEntry>> m_displayEntries;
  Enums::RARITY m_rarity = Enums::RARITY::EPIC;
  PackValue m_packValue = PackValue::Bronze;
};

}  // namespace qorv
