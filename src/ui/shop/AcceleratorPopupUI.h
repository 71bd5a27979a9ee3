// Offers the booster of a live event: description, price and a button that buys it.
#pragma once

#include <functional>
#include <optional>

#include "foundation/text/Decimal.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class FadeGroup;
class Item;
class Picture;
class QorvEventBooster;
class Visual;

class AcceleratorPopupUI final : public QorvBaseUI {
  QORV_TYPE(AcceleratorPopupUI, QorvBaseUI)
 public:
  AcceleratorPopupUI();
  ~AcceleratorPopupUI() override;

  // a_booster may be null. a_onPurchaseSuccess is called after the purchase, even if it failed.
  void Init(const Ref<QorvEventBooster>& a_booster, std::function<void()> a_onPurchaseSuccess);
  void OnPurchaseAcceleratorConfirmButtonClicked();
  // The button stays disabled while the price is unknown and during a purchase.
  void SetPurchaseButtonInteractable(bool a_interactable);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void Show(const Item& a_item);
  void OnPurchased();
  void OnStoreOpen() { ShowContent(false); }
  void OnStoreClose() { ShowContent(true); }
  void ShowContent(bool a_show);

  // Set by the .tree file.
  Ref<FadeGroup> m_canvasGroup;
  Ref<Visual> m_acceleratorTitleText;
  Ref<Visual> m_acceleratorDescriptionText;
  Ref<Visual> m_acceleratorCostText;
  Ref<Picture> m_acceleratorCostIcon;
  Ref<Button> m_acceleratorPopupBuyButton;

  Ref<QorvEventBooster> m_booster;
  std::optional<Decimal> m_price;  // as displayed
  bool m_canPurchase = false;      // true if the price is known and no purchase is running
  std::function<void()> m_onPurchaseSuccessCallback;
};

}  // namespace qorv
