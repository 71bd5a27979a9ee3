#include "ui/army/TokenView.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TokenView) {
  type.Add("m_portrait", &Self::m_portrait);
  type.Add("m_rarityFXParent", &Self::m_rarityFXParent);
  type.Add("m_coverImage", &Self::m_coverImage);
  type.Add("m_additionalCoverImage", &Self::m_additionalCoverImage);
}

void TokenView::Init(Enums::RARITY /*a_rarity*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::Init(CitizenData* /*a_citizenData*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::Init(UnitTemplate* /*a_unitTemplate*/, bool /*a_showRarity*/, bool /*a_setPortrait*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::Init(DefenseTowerUnitData* /*a_towerData*/, bool /*a_setPortrait*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::Init(TowerDataTemplate* /*a_towerTemplate*/, bool /*a_showRarity*/, bool /*a_setPortrait*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::Init(CrystalInstance* /*a_crystal*/) {
  NotBuilt("TokenView::Init");
}
void TokenView::CreateTokenRarityFX(Enums::RARITY /*a_rarity*/) {
  NotBuilt("TokenView::CreateTokenRarityFX");
}
void TokenView::Clear() {
  NotBuilt("TokenView::Clear");
}
void TokenView::OnDestroyed() {
  NotBuilt("TokenView::OnDestroyed");
}

}  // namespace qorv
