#include "ui/crystals/CrystalSettings.h"

#include "client/NotBuilt.h"
#include "engine/view/Material.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(CrystalSettings::CrystalMeshData) {
  type.In<CrystalSettings>();
  type.Add("m_faction", &Self::m_faction);
  type.Add("m_slot", &Self::m_slot);
  type.Add("m_crystalMeshTID", &Self::m_crystalMeshTID);
}
QORV_DESCRIBE_STRUCT(CrystalSettings::CrystalModifierIconData) {
  type.In<CrystalSettings>();
  type.Add("m_modifier", &Self::m_modifier);
  type.Add("m_category", &Self::m_category);
  type.Add("m_iconTID", &Self::m_iconTID);
}
QORV_DESCRIBE(CrystalSettings) {
  type.Add("m_iconCrystalBGs", &Self::m_iconCrystalBGs);
  type.Add("m_iconCrystalsAlien", &Self::m_iconCrystalsAlien);
  type.Add("m_iconCrystalsMilitary", &Self::m_iconCrystalsMilitary);
  type.Add("m_iconCrystalsMutant", &Self::m_iconCrystalsMutant);
  type.Add("m_iconCrystalsScrapper", &Self::m_iconCrystalsScrapper);
  type.Add("m_iconCrystalsTech", &Self::m_iconCrystalsTech);
  type.Add("m_iconCrystalsGeneric", &Self::m_iconCrystalsGeneric);
  type.Add("m_iconCrystalSets", &Self::m_iconCrystalSets);
  type.Add("m_iconCrystalSetsLight", &Self::m_iconCrystalSetsLight);
  type.Add("m_iconCrystalSetsActive", &Self::m_iconCrystalSetsActive);
  type.Add("m_crystalMeshData", &Self::m_crystalMeshData);
  type.Add("m_crystalFactionMaterials", &Self::m_crystalFactionMaterials);
  type.Add("m_crystalFXUpgradeDebrisGradients", &Self::m_crystalFXUpgradeDebrisGradients);
  type.Add("m_crystalFXUpgradeGlowGradients", &Self::m_crystalFXUpgradeGlowGradients);
  type.Add("m_crystalModifierIcons", &Self::m_crystalModifierIcons);
  type.Add("m_questionMarkIcon", &Self::m_questionMarkIcon);
  type.Add("m_efficiencyTitle0", &Self::m_efficiencyTitle0);
  type.Add("m_efficiencyColor0", &Self::m_efficiencyColor0);
  type.Add("m_efficiencyTitle1", &Self::m_efficiencyTitle1);
  type.Add("m_efficiencyColor1", &Self::m_efficiencyColor1);
  type.Add("m_efficiencyTitle2", &Self::m_efficiencyTitle2);
  type.Add("m_efficiencyColor2", &Self::m_efficiencyColor2);
  type.Add("m_efficiencyTitle3", &Self::m_efficiencyTitle3);
  type.Add("m_efficiencyColor3", &Self::m_efficiencyColor3);
  type.Add("m_efficiencyTitle4", &Self::m_efficiencyTitle4);
  type.Add("m_efficiencyColor4", &Self::m_efficiencyColor4);
  type.Add("m_noOwnerBonusSetColor", &Self::m_noOwnerBonusSetColor);
  type.Add("m_inactiveBonusSetColor", &Self::m_inactiveBonusSetColor);
  type.Add("m_activeBonusSetColor", &Self::m_activeBonusSetColor);
}

Ref<Sprite> CrystalSettings::GetIconForCrystal(int32_t /*a_slotNum*/, Enums::FACTION /*a_faction*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystal");
}
Ref<Sprite> CrystalSettings::GetIconForCrystalBG(int32_t /*a_slotNum*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalBG");
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSet(int32_t /*a_setNum*/, bool /*a_activated*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalSet");
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSetLight(int32_t /*a_setNum*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalSetLight");
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSetActive(int32_t /*a_setNum*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalSetActive");
}
int32_t CrystalSettings::GetIconForCrystalModifier(Enums::CrystalModifierType /*a_mod*/,
                                                   Enums::CrystalModifierCategory /*a_cat*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalModifier");
}
int32_t CrystalSettings::GetIconForCrystalModifier(const std::string& /*a_templateName*/) const {
  NotBuilt("CrystalSettings::GetIconForCrystalModifier");
}
LocalizationText* CrystalSettings::GetTextForEfficencyRating(int32_t /*a_bracket*/) const {
  NotBuilt("CrystalSettings::GetTextForEfficencyRating");
}
Color32 CrystalSettings::GetColorForEfficencyRating(int32_t /*a_bracket*/) const {
  NotBuilt("CrystalSettings::GetColorForEfficencyRating");
}
const CrystalSettings::CrystalMeshData* CrystalSettings::GetMeshDataForArtifact(int32_t /*a_slot*/,
                                                                                Enums::FACTION /*a_faction*/) const {
  NotBuilt("CrystalSettings::GetMeshDataForArtifact");
}
Ref<Material> CrystalSettings::GetFactionMaterialForCrystal(Enums::FACTION /*a_faction*/) const {
  NotBuilt("CrystalSettings::GetFactionMaterialForCrystal");
}
const Gradient& CrystalSettings::GetCrystalUpgradeFXDebrisGradient(Enums::FACTION /*a_faction*/) const {
  NotBuilt("CrystalSettings::GetCrystalUpgradeFXDebrisGradient");
}
const Gradient& CrystalSettings::GetCrystalUpgradeFXGlowGradient(Enums::FACTION /*a_faction*/) const {
  NotBuilt("CrystalSettings::GetCrystalUpgradeFXGlowGradient");
}
Ref<LocalizationText> CrystalSettings::EfficiencyTitle(const char* /*a_key*/) {
  NotBuilt("CrystalSettings::EfficiencyTitle");
}

}  // namespace qorv
