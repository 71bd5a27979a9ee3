#include "ui/army/TokenView.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(TokenView) {
  QORV_FIELDS(m_portrait, m_rarityFXParent, m_coverImage, m_additionalCoverImage);
}

static void Paint(const Ref<Picture>& a_cover, Color a_color) {
  if (a_cover) a_cover->SetColor(a_color);
}

void TokenView::Init(Enums::RARITY a_rarity) {
  CreateTokenRarityFX(a_rarity);
  const Color tint = GameSettings::Tokens().GetRarityColorTint(a_rarity);
  const bool hasMore = a_rarity >= Enums::RARITY::RARE;
  Paint(m_coverImage, tint);
  UIUtils::SetActive(m_additionalCoverImage, hasMore);
  if (hasMore) Paint(m_additionalCoverImage, tint);
}

void TokenView::Init(CitizenData* a_citizenData) {
  Init(a_citizenData ? a_citizenData->Template() : nullptr, true, false);
}

void TokenView::Init(UnitTemplate* a_unitTemplate, bool a_showRarity, bool a_setPortrait) {
  Clear();
  if (!a_unitTemplate) return;
  if (a_showRarity) Init(a_unitTemplate->Rarity);
  if (a_setPortrait) SpriteDisplayData::UpdateImage(m_portrait, a_unitTemplate->GetIcon());
}

// Ignores a_setPortrait: callers that show an owned tower set the portrait themselves.
void TokenView::Init(DefenseTowerUnitData* a_towerData, bool /*a_setPortrait*/) {
  Init(a_towerData ? BuildingManager::Get().FindTowerData(a_towerData->TowerDataTemplateID).Get() : nullptr, true,
       false);
}

void TokenView::Init(TowerDataTemplate* a_towerTemplate, bool a_showRarity, bool a_setPortrait) {
  Clear();
  if (!a_towerTemplate) return;
  if (a_showRarity) Init(a_towerTemplate->m_rarity);
  if (a_setPortrait) SpriteDisplayData::UpdateImage(m_portrait, a_towerTemplate->GetInspectionIcon());
}

// Keeps an existing rarity effect, because Clear() is not called here.
void TokenView::Init(CrystalInstance* a_crystal) {
  if (a_crystal) Init(a_crystal->AttributeData->Rarity);
}

void TokenView::CreateTokenRarityFX(Enums::RARITY a_rarity) {
  if (!m_rarityFXParent || m_rarityFX) return;
  AssetCacher* cacher = AssetCacher::Instance();  // null if the program exits while a window is open
  const int32_t effect = GameSettings::Tokens().GetRarityVFXTID(a_rarity);
  if (cacher && effect != 0) m_rarityFX = cacher->InstantiateSceneObject(effect, m_rarityFXParent.Get());
}

void TokenView::Clear() {
  if (m_rarityFX) Destroy(m_rarityFX.Get());
  m_rarityFX = nullptr;
  Paint(m_coverImage, Color(1, 1, 1, 1));
  Paint(m_additionalCoverImage, Color(1, 1, 1, 1));
  UIUtils::SetActive(m_additionalCoverImage, false);
}

void TokenView::OnDestroyed() {
  Clear();
}

}  // namespace qorv
