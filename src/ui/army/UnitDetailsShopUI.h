// UnitDetailsUI for a unit or tower whose tokens the shop sells, with a button that buys them. Tokens of pending
// purchases count as owned.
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

  // Called by name from .tree and .graph files.
  void OnBuyButton();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  // Tokens that the player has, and tokens that the next level requires.
  struct Progress {
    int32_t held = 0;
    int32_t needed = 1;
    bool isOwned = false;
  };

  void OnTokenPurchased();
  void SetUpBuyButton();
  Progress ShowOffered();

  // Set by the .tree file.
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
