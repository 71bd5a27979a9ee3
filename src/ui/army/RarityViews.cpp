#include "ui/army/RarityViews.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(RarityCollection) {
  type.Add("m_starter", &Self::m_starter);
  type.Add("m_common", &Self::m_common);
  type.Add("m_rare", &Self::m_rare);
  type.Add("m_epic", &Self::m_epic);
  type.Add("m_legendary", &Self::m_legendary);
  type.Add("m_rarity", &Self::m_rarity);
}

void RarityCollection::SetRarity(Enums::RARITY /*a_rarity*/) {
  NotBuilt("RarityCollection::SetRarity");
}
void RarityCollection::UpdateRarityVisibility() {
  NotBuilt("RarityCollection::UpdateRarityVisibility");
}

QORV_DESCRIBE(RarityImageSwitcher) {
  type.Add("m_image", &Self::m_image);
  type.Method("Animator_SetRarityImage", &Self::Animator_SetRarityImage);
}

void RarityImageSwitcher::Animator_SetRarityImage(int32_t /*a_rarity*/) {
  NotBuilt("RarityImageSwitcher::Animator_SetRarityImage");
}

QORV_DESCRIBE(TokenRewardEntry) {
  type.Add("m_rarityImage", &Self::m_rarityImage);
  type.Add("m_tokenImage", &Self::m_tokenImage);
  type.Add("m_titleText", &Self::m_titleText);
  type.Add("m_quantityText", &Self::m_quantityText);
}

void TokenRewardEntry::InitUnit(UnitTemplate* /*a_unit*/, LocalizationText* /*a_text*/, int32_t /*a_quantity*/) {
  NotBuilt("TokenRewardEntry::InitUnit");
}
void TokenRewardEntry::InitTower(TowerDataTemplate* /*a_tower*/, LocalizationText* /*a_text*/, int32_t /*a_quantity*/) {
  NotBuilt("TokenRewardEntry::InitTower");
}
void TokenRewardEntry::SetQuantityActive(bool /*a_active*/) {
  NotBuilt("TokenRewardEntry::SetQuantityActive");
}
void TokenRewardEntry::SetItemNameActive(bool /*a_active*/) {
  NotBuilt("TokenRewardEntry::SetItemNameActive");
}

}  // namespace qorv
