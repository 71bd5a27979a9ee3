// Offers the booster of a live event: what it does, and the way to buy it.
#pragma once

#include <functional>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class QorvEventBooster;
class Visual;

class AcceleratorPopupUI final : public QorvBaseUI {
  QORV_TYPE(AcceleratorPopupUI, QorvBaseUI)
 public:
  AcceleratorPopupUI();
  ~AcceleratorPopupUI() override;

  // The booster may be none. Nobody is called back while the store is closed.
  void Init(const Ref<QorvEventBooster>& a_booster, std::function<void()> a_onPurchaseSuccess);
  void OnPurchaseAcceleratorConfirmButtonClicked();
  void SetPurchaseButtonInteractable(bool a_interactable);

 private:
  // Set in the tree.
  Ref<Visual> m_acceleratorTitleText;
  Ref<Visual> m_acceleratorDescriptionText;
  Ref<Button> m_acceleratorPopupBuyButton;
};

}  // namespace qorv
