// A pack of gold, dust or TP before it is bought: what it is called, how much it gives, and its price.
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

  // Called by name.
  void OnBuyButton();
  void OnCloseButton() { BaseClose(true); }

 private:
  static Enums::RTYPE TypeOf(const QorvCatalogStoreItem& a_item);
  void ShowPrice();
  void ShowPicture();
  void ShowDownloaded(const Ref<Texture>& a_texture);

  // Set in the tree.
  Ref<TexturePicture> m_bundleImage;
  Ref<Picture> m_goodsImage;  // until that one has come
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
