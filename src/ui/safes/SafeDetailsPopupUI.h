// The popup with the possible contents of a safe or meteor, shown before the player buys it or fights for it. The
// shop's version adds a purchase button.
#pragma once

#include <cstdint>
#include <functional>

#include "foundation/types/Enums.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Control;
class LocalizedText;
class LootAmountsTemplate;
class Picture;
class Sprite;
class RankIconPanel;
class SafeTemplate;

class SafeDetailsPopupUI : public QorvBaseUI {
  QORV_TYPE(SafeDetailsPopupUI, QorvBaseUI)
 public:
  SafeDetailsPopupUI();
  ~SafeDetailsPopupUI() override;

  // The callbacks may be empty.
  void Init(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts, std::function<void()> a_confirmPurchase,
            std::function<void()> a_cancelPurchase);
  void SetButtonCallbackActions(std::function<void()> a_onContinue, std::function<void()> a_onCancel);

  void OnCloseButton();
  void OnBuyButton();  // runs the confirm callback, then closes, which also runs the cancel callback

 private:
  // Set by the .tree file.
  Ref<LocalizedText> m_safeName;
  Ref<Picture> m_infoPanelSafeIcon;
  Ref<SceneObject> m_levelGO;
  Ref<LocalizedText> m_levelText;
  Ref<LocalizedText> m_goldRangeText;
  Ref<LocalizedText> m_tpRangeText;
  Ref<LocalizedText> m_dustRangeText;
  Ref<LocalizedText> m_numTokensText;
  Ref<SceneObject> m_extraTokensGO;
  Ref<LocalizedText> m_numRareTokensText;
  Ref<LocalizedText> m_numEpicTokensText;
  Ref<LocalizedText> m_numLegendaryTokensText;
  Ref<LocalizedText> m_guaranteedTokenTitleText;
  Ref<Picture> m_guaranteedTokenIcon;
  Ref<Sprite> m_crystalsIcon;  // replaces the sprite of m_guaranteedTokenIcon for meteors
  Ref<LocalizedText> m_guaranteeLabel;
  Ref<RankIconPanel> m_detailRankIconView;
  int32_t m_safeDetailsShapesPanelTID = 0;
  Ref<SceneObject> m_shapesPanelParent;

  std::function<void()> m_onContinueButton;
  std::function<void()> m_onCancelButton;
};

class SafeDetailsShopPopupUI final : public SafeDetailsPopupUI {
  QORV_TYPE(SafeDetailsShopPopupUI, SafeDetailsPopupUI)
 public:
  SafeDetailsShopPopupUI();
  ~SafeDetailsShopPopupUI() override;

  // If a_resourceType is NONE, the caller must set the icon of the price itself.
  void InitFromShop(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts, Enums::RTYPE a_resourceType,
                    int32_t a_cost, std::function<void()> a_confirmPurchase, std::function<void()> a_cancelPurchase);
  void UpdatePurchaseButtonImage(Enums::RTYPE a_type);
  void UpdatePurchaseButtonImage(int32_t a_spriteTID);
  void UpdatePurchaseButtonText(int32_t a_cost);
  void SetSoldOut(bool a_isSoldOut);  // disables the purchase button

 private:
  // Set by the .tree file.
  Ref<Control> m_purchaseButton;
  Ref<Picture> m_purchaseIcon;
  Ref<LocalizedText> m_purchaseCostText;
};

}  // namespace qorv
