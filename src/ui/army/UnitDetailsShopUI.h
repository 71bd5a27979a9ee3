// The details of a unit or tower whose tokens the shop offers, with the button that buys them. Tokens that are being
// bought count as held.
#pragma once

#include "ui/army/UnitDetailsUI.h"

namespace qorv {

class QorvTokenStoreItem;

class UnitDetailsShopUI final : public UnitDetailsUI {
  QORV_TYPE(UnitDetailsShopUI, UnitDetailsUI)
 public:
  UnitDetailsShopUI();
  ~UnitDetailsShopUI() override;

  void RefreshView(Ref<QorvTokenStoreItem> a_storeItem, std::function<void()> a_buyCallback);

  // Called by name.
  void OnBuyButton();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  // Tokens held, and needed for the next level.
  struct Progress {
    int32_t held = 0;
    int32_t needed = 1;
    bool isOwned = false;
  };

  void OnTokenPurchased();
  void SetUpBuyButton();
  Progress ShowOffered();

  // Set in the tree.
  Ref<Visual> m_buyButtonText;
  Ref<Picture> m_buyButtonIcon;
  Ref<Button> m_buyButton;
  Ref<SceneObject> m_soldOutObject;
  Ref<SceneObject> m_maxLevelObject;
  Ref<SceneObject> m_upgradeAvailableObject;

  Ref<QorvTokenStoreItem> m_storeItem;
  std::function<void()> m_buyCallback;
};

}  // namespace qorv
