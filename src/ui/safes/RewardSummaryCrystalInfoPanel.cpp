#include "ui/safes/RewardSummaryCrystalInfoPanel.h"

#include "engine/screen/Picture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/flow/InspectionScreens.h"

namespace qorv {

QORV_DESCRIBE(RewardSummaryCrystalInfoPanel) {
  QORV_FIELDS(m_crystalImage, m_setImage, m_primaryEffectIcon, m_RarityTintItems, m_bgTintCitizen, m_setTintCitizen,
              m_isEquippable);
  QORV_METHODS(ClickedHideUpgradInfoButton);
}

LogSubSystem& RewardSummaryCrystalInfoPanel::SubSys =
    LogSubSystem::Create("RewardSummaryCrystalInfoPanel", LogLevel::All);

RewardSummaryCrystalInfoPanel::RewardSummaryCrystalInfoPanel() = default;
RewardSummaryCrystalInfoPanel::~RewardSummaryCrystalInfoPanel() = default;

void RewardSummaryCrystalInfoPanel::OnStarted() {
  if (!m_viewInitComplete) SetEmpty();
}

void RewardSummaryCrystalInfoPanel::SetEmpty() {
  Clear();
  m_viewInitComplete = true;
  m_crystalInstance = nullptr;
  UIUtils::SetActive(m_crystalImage, false);
  UIUtils::SetActive(m_setImage, false);
  TintRarityGraphics(Enums::RARITY::STARTER);
  UIUtils::SetActive(m_primaryEffectIcon, false);
}

void RewardSummaryCrystalInfoPanel::UpdateView(Ref<CrystalAttributeData> a_attributes, bool /*a_animateUpdate*/) {
  UpdateView(New<CrystalInstance>(std::move(a_attributes)));
}

void RewardSummaryCrystalInfoPanel::UpdateView(Ref<CrystalInstance> a_crystal, int32_t /*a_emptySlotNum*/) {
  m_viewInitComplete = true;
  ClickedHideUpgradInfoButton();
  if (!a_crystal || !a_crystal->AttributeData) {
    SetEmpty();
    return;
  }
  Clear();
  Init(a_crystal.Get());
  m_crystalInstance = std::move(a_crystal);
  const CrystalAttributeData& attributes = *m_crystalInstance->AttributeData;
  const CrystalSettings& looks = GameSettings::Crystals();
  UIUtils::SetActive(m_crystalImage, true);
  if (m_crystalImage) {
    m_crystalImage->SetColor(Color(m_bgTintCitizen));
    m_crystalImage->SetSprite(looks.GetIconForCrystal(attributes.Slot, attributes.Faction));
  }
  if (m_setImage) {
    m_setImage->SetColor(Color(m_setTintCitizen));
    m_setImage->SetSprite(looks.GetIconForCrystalSet(attributes.SetIndex, false));
    UIUtils::SetActive(m_setImage, m_setImage->GetSprite() != nullptr);
  }
  TintRarityGraphics(attributes.Rarity);
  const Ref<CrystalPropertyModifier> primary = m_crystalInstance->GetPrimaryPropertyModifier();
  const bool hasPrimary = m_crystalInstance->HasValidPrimaryModifier() && primary;
  UIUtils::SetActive(m_primaryEffectIcon, hasPrimary);
  if (!hasPrimary) return;
  SpriteDisplayData::UpdateImage(m_primaryEffectIcon,
                                 looks.GetIconForCrystalModifier(primary->ModifierType(), primary->Category()));
}

void RewardSummaryCrystalInfoPanel::TintRarityGraphics(Enums::RARITY a_rarity) {
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(GameSettings::Tokens().GetRarityColorTint(a_rarity));
  }
}

void RewardSummaryCrystalInfoPanel::ClickedHideUpgradInfoButton() {
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->SetShowingNextLevelStat(false);
}

}  // namespace qorv
