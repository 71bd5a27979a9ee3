#include "ui/base/UITokenModel.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameDataContainer.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(UITokenModel) {
  type.Add("m_inspectionUnitPositionOffset", &Self::m_inspectionUnitPositionOffset);
  type.Add("m_inspectionUnitRotationOffset", &Self::m_inspectionUnitRotationOffset);
  type.Add("m_inspectionUnitScale", &Self::m_inspectionUnitScale);
  type.Add("m_dmOfferOffset", &Self::m_dmOfferOffset);
  type.Add("m_dmOfferRotationOffset", &Self::m_dmOfferRotationOffset);
  type.Add("m_dmOfferScale", &Self::m_dmOfferScale);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_rarityRenderer", &Self::m_rarityRenderer);
  type.Add("m_typeRenderer", &Self::m_typeRenderer);
  type.Add("m_rarityMaterials", &Self::m_rarityMaterials);
  type.Add("m_unitTypeMat", &Self::m_unitTypeMat);
  type.Add("m_towerTypeMat", &Self::m_towerTypeMat);
  type.Add("m_artifactTypeMat", &Self::m_artifactTypeMat);
  type.Add("m_mysteryTypeMat", &Self::m_mysteryTypeMat);
}

UITokenModel::UITokenModel() = default;
UITokenModel::~UITokenModel() = default;

void UITokenModel::Init(Enums::RARITY a_rarity, DMBoosterTemplate::BoosterType a_type) {
  UIUtils::SetTrigger(m_animator, "Celebrate");
  if (m_rarityRenderer && !m_rarityMaterials.empty()) {
    const auto count = static_cast<int32_t>(m_rarityMaterials.size());
    const int32_t index = std::min(GameDataContainer::GetIndexFromRarity(count, a_rarity), count - 1);
    m_rarityRenderer->SetSharedMaterial(m_rarityMaterials[static_cast<size_t>(index)]);
  }
  if (!m_typeRenderer) return;
  using enum DMBoosterTemplate::BoosterType;
  switch (a_type) {
    case Unit:
      m_typeRenderer->SetSharedMaterial(m_unitTypeMat);
      break;
    case Tower:
      m_typeRenderer->SetSharedMaterial(m_towerTypeMat);
      break;
    case Artifact:
      m_typeRenderer->SetSharedMaterial(m_artifactTypeMat);
      break;
    case Mystery:
      m_typeRenderer->SetSharedMaterial(m_mysteryTypeMat);
      break;
  }
}

}  // namespace qorv
