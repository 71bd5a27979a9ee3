// The details of a pack of gold, dust or TP before the purchase: name, amount and price.
#pragma once

#include <functional>

#include "foundation/types/Enums.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Picture;
class QorvCatalogStoreItem;
class Texture;
class TexturePicture;
class Visual;

class CurrencyDetailsPopupUI final : public QorvBaseUI {
  QORV_TYPE(CurrencyDetailsPopupUI, QorvBaseUI)
 public:
  CurrencyDetailsPopupUI();
  ~CurrencyDetailsPopupUI() override;

  void Init(Ref<QorvCatalogStoreItem> a_storeItem, std::function<void()> a_buyCallback);

  // Called by name from the .tree file.
  void OnBuyButton();
  void OnCloseButton() { BaseClose(true); }

 private:
  static Enums::RTYPE TypeOf(const QorvCatalogStoreItem& a_item);
  void ShowPrice();
  void ShowPicture();
  void ShowDownloaded(const Ref<Texture>& a_texture);

  // Set by the .tree file.
  Ref<TexturePicture> m_bundleImage;
  Ref<Picture> m_goodsImage;  // visible until m_bundleImage is downloaded
  Ref<Visual> m_bundleNameText;
  Ref<Visual> m_currencyNameText;
  Ref<Picture> m_currencyIcon;
  Ref<Visual> m_currencyAmountText;
  Ref<Visual> m_buyButtonAmountText;
  Ref<Picture> m_buyButtonIcon;

  Ref<QorvCatalogStoreItem> m_storeItem;
  Enums::RTYPE m_currencyType = Enums::RTYPE::NONE;
  std::function<void()> m_buyCallback;
};

}  // namespace qorv
