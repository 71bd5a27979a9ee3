#include "ui/army/InspectionUpgradeUI.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/army/RarityViews.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(InspectionUpgradeUI) {
  QORV_FIELDS(m_animator, m_rarityCollection, m_upgradeXpProvidedTrans, m_upgradeXpProvidedCanvasGroup,
              m_upgradeXpProvidedText, m_upgradeXpProvidedBG, m_upgradeStatsGridLayoutGroup, m_upgradePercentText,
              m_upgradePortraitImage3D, m_RarityTintItems, m_newLevelRect, m_animatorNameText, m_animatorOldLevelText,
              m_animatorNewLevelText, m_animatorTokensProgressBarText, m_animatorTokensProgressBarFill,
              m_xpProvidedStartPos);
  type.Method("Animator_OnExitComplete", &Self::Animator_OnExitComplete).With(New<AwaitedCall>());
}

Event<> InspectionUpgradeUI::OnUpgradeScreenComplete;

InspectionUpgradeUI::InspectionUpgradeUI() = default;
InspectionUpgradeUI::~InspectionUpgradeUI() = default;

static void PreventShopOpening(bool a_prevents) {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->PreventShopOpening = a_prevents;
}

void InspectionUpgradeUI::OnEnabled() {
  PreventShopOpening(true);
}
void InspectionUpgradeUI::OnDisabled() {
  PreventShopOpening(false);
  if (!m_upgradeXpProvidedBG) return;
  m_upgradeXpProvidedBG->Owner().SetLocalRotation(Quaternion());
  m_upgradeXpProvidedBG->SetColor(Color(1, 1, 1, 1));
}

void InspectionUpgradeUI::StartLevelUp() {
  UIUtils::SetTrigger(m_animator, "LevelUp");
}
void InspectionUpgradeUI::FinishLevelUp() {
  UIUtils::SetTrigger(m_animator, "TapToFinish");
}
void InspectionUpgradeUI::ResetTouchTrigger() {
  UIUtils::ResetTrigger(m_animator, "TapToFinish");
}
void InspectionUpgradeUI::Animator_OnExitComplete() {
  OnUpgradeScreenComplete.Raise();
}

void InspectionUpgradeUI::SetRarity(Enums::RARITY a_rarity) {
  if (m_rarityCollection) m_rarityCollection->SetRarity(a_rarity);
}
void InspectionUpgradeUI::TintRarityGraphics(int32_t a_rarity) {
  const Color tint = GameSettings::Tokens().GetRarityColorTint(a_rarity);
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(tint);
  }
}

void InspectionUpgradeUI::SetAnimatorNames(const Ref<LocalizationText>& a_name, const std::string& a_oldLevel,
                                           const std::string& a_newLevel) {
  UIUtils::SetText(m_animatorNameText, a_name);
  UIUtils::SetPlainText(m_animatorOldLevelText, a_oldLevel);
  UIUtils::SetPlainText(m_animatorNewLevelText, a_newLevel);
}
void InspectionUpgradeUI::SetUpgradePercentText(const std::string& a_text) {
  UIUtils::SetPlainText(m_upgradePercentText, a_text);
}
void InspectionUpgradeUI::SetUpgradeXp(int32_t a_xp) {
  UIUtils::SetMadlibArgs(m_upgradeXpProvidedText, LocSettings::GENERIC_NUMBER_MADLIB, a_xp, true);
  UIUtils::SetActive(m_upgradeXpProvidedText, a_xp > 0);
  UIUtils::SetActive(m_upgradeXpProvidedBG, a_xp > 0);
}

void InspectionUpgradeUI::SetBarData(int32_t a_curr, int32_t a_max, float a_fill, Color a_color) {
  UIUtils::SetMadlibArgs(m_animatorTokensProgressBarText, "CUR", a_curr, false);
  UIUtils::SetMadlibArgs(m_animatorTokensProgressBarText, "MAX", a_max, true);
  if (!m_animatorTokensProgressBarFill) return;
  m_animatorTokensProgressBarFill->SetColor(a_color);
  m_animatorTokensProgressBarFill->SetFillAmount(a_fill);
}

void InspectionUpgradeUI::ShowPortrait(bool a_show) {
  UIUtils::SetActive(m_upgradePortraitImage3D, a_show);
}

void InspectionUpgradeUI::ResetTownXPLocation(const ScreenRect* a_place) {
  UIUtils::SetActive(m_upgradeXpProvidedTrans, true);
  if (m_upgradeXpProvidedTrans && a_place && m_xpProvidedStartPos != Vector2()) {
    const Vector3 place = a_place->Owner().LocalPosition();
    m_upgradeXpProvidedTrans->Owner().SetLocalPosition({place.x, place.y, 0});
    m_upgradeXpProvidedTrans->SetAt(m_xpProvidedStartPos);
    m_xpProvidedStartPos = {};
  }
  if (m_newLevelRect) m_newLevelRect->SetAt({});
  if (m_upgradeXpProvidedCanvasGroup) m_upgradeXpProvidedCanvasGroup->SetOpacity(1);
}

}  // namespace qorv
