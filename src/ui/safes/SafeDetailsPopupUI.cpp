#include "ui/safes/SafeDetailsPopupUI.h"

#include "assets/AssetCacher.h"
#include "engine/screen/Control.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/SafeContents.h"

namespace qorv {

QORV_DESCRIBE(SafeDetailsPopupUI) {
  QORV_FIELDS(m_safeName, m_infoPanelSafeIcon, m_levelGO, m_levelText, m_goldRangeText, m_tpRangeText, m_dustRangeText,
              m_numTokensText, m_extraTokensGO, m_numRareTokensText, m_numEpicTokensText, m_numLegendaryTokensText,
              m_guaranteedTokenTitleText, m_guaranteedTokenIcon, m_crystalsIcon, m_guaranteeLabel, m_detailRankIconView,
              m_safeDetailsShapesPanelTID, m_shapesPanelParent);
  QORV_METHODS(OnCloseButton, OnBuyButton);
}

QORV_DESCRIBE(SafeDetailsShopPopupUI) {
  QORV_FIELDS(m_purchaseButton, m_purchaseIcon, m_purchaseCostText);
}

SafeDetailsPopupUI::SafeDetailsPopupUI() = default;
SafeDetailsPopupUI::~SafeDetailsPopupUI() = default;
SafeDetailsShopPopupUI::SafeDetailsShopPopupUI() = default;
SafeDetailsShopPopupUI::~SafeDetailsShopPopupUI() = default;

void SafeDetailsPopupUI::Init(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts,
                              std::function<void()> a_confirmPurchase, std::function<void()> a_cancelPurchase) {
  SetButtonCallbackActions(std::move(a_confirmPurchase), std::move(a_cancelPurchase));
  const bool isMeteor = a_amounts.m_crystals > 0;

  if (m_safeName) {
    UIUtils::SetMadlibArgs(m_safeName, LocSettings::GENERIC_MESSAGE_MADLIB, a_safeTemplate.DisplayName, true);
    m_safeName->SetColor(GameSettings::Tokens().GetRarityColorTint(a_safeTemplate.Rarity));
  }
  SpriteDisplayData::UpdateImage(m_infoPanelSafeIcon, a_safeTemplate.GetIcon());
  UIUtils::SetActive(m_levelGO, isMeteor);
  UIUtils::SetMadlibArgs(m_levelText, LocSettings::GENERIC_NUMBER_MADLIB, a_safeTemplate.Level, true);
  const QorvUISettings& texts = GameSettings::Screens();
  if (isMeteor && m_guaranteedTokenIcon) m_guaranteedTokenIcon->SetSprite(m_crystalsIcon);
  UIUtils::SetText(m_guaranteeLabel, isMeteor ? texts.MeteorDetailsSafeLabel() : texts.SafeDetailsSafeLabel());
  UIUtils::SetActive(m_detailRankIconView, !isMeteor);

  const SafeContents contents(a_safeTemplate, a_amounts);
  SafeContents::ShowUnit(m_guaranteedTokenTitleText, isMeteor, contents.total);
  SafeContents::ShowRange(m_goldRangeText, a_amounts, Enums::RTYPE::GOLD, contents.gold);
  SafeContents::ShowRange(m_tpRangeText, a_amounts, Enums::RTYPE::TP, contents.tp);
  SafeContents::ShowRange(m_dustRangeText, a_amounts, Enums::RTYPE::DUST, contents.dust);
  SafeContents::ShowCount(m_numTokensText, contents.total);
  SafeContents::ShowCount(m_numRareTokensText, contents.rare);
  SafeContents::ShowCount(m_numEpicTokensText, contents.epic);
  SafeContents::ShowCount(m_numLegendaryTokensText, contents.legendary);
  UIUtils::SetActive(m_extraTokensGO, contents.rare > 0 || contents.epic > 0 || contents.legendary > 0);

  if (!SafeContents::ContainsDOTWCrystals(a_safeTemplate, a_amounts)) return;
  UIUtils::SetActive(m_shapesPanelParent, true);
  auto* panel = AssetCacher::Get().InstantiateComponent<DailyArtifactsPanel>(m_safeDetailsShapesPanelTID,
                                                                             m_shapesPanelParent.Get());
  if (!panel) return;
  panel->Init();
  ScreenRect& window = *m_shapesPanelParent->Parent()->Rect();
  window.SetSizeDelta(window.SizeDelta() + Vector2(0, panel->Owner().Rect()->Height()));
}

void SafeDetailsPopupUI::SetButtonCallbackActions(std::function<void()> a_onContinue,
                                                  std::function<void()> a_onCancel) {
  m_onContinueButton = std::move(a_onContinue);
  m_onCancelButton = std::move(a_onCancel);
}

void SafeDetailsPopupUI::OnCloseButton() {
  if (m_onCancelButton) m_onCancelButton();
  BaseClose(true);
}

void SafeDetailsPopupUI::OnBuyButton() {
  if (m_onContinueButton) m_onContinueButton();
  OnCloseButton();
}

void SafeDetailsShopPopupUI::InitFromShop(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts,
                                          Enums::RTYPE a_resourceType, int32_t a_cost,
                                          std::function<void()> a_confirmPurchase,
                                          std::function<void()> a_cancelPurchase) {
  Init(a_safeTemplate, a_amounts, std::move(a_confirmPurchase), std::move(a_cancelPurchase));
  UpdatePurchaseButtonImage(a_resourceType);
  UpdatePurchaseButtonText(a_cost);
}

void SafeDetailsShopPopupUI::UpdatePurchaseButtonImage(Enums::RTYPE a_type) {
  if (a_type == Enums::RTYPE::NONE) return;
  UpdatePurchaseButtonImage(GameSettings::Resources().GetResourceIcon(a_type, true));
}

void SafeDetailsShopPopupUI::UpdatePurchaseButtonImage(int32_t a_spriteTID) {
  SpriteDisplayData::UpdateImage(m_purchaseIcon, a_spriteTID);
}

void SafeDetailsShopPopupUI::UpdatePurchaseButtonText(int32_t a_cost) {
  UIUtils::SetMadlibArgs(m_purchaseCostText, LocSettings::GENERIC_NUMBER_MADLIB, a_cost, true);
}

void SafeDetailsShopPopupUI::SetSoldOut(bool a_isSoldOut) {
  UIUtils::SetInteractive(m_purchaseButton, !a_isSoldOut);
}

}  // namespace qorv
