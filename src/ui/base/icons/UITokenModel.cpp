#include "ui/base/icons/UITokenModel.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameDataContainer.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(UITokenModel) {
  QORV_FIELDS(m_inspectionUnitPositionOffset, m_inspectionUnitRotationOffset, m_inspectionUnitScale, m_dmOfferOffset,
              m_dmOfferRotationOffset, m_dmOfferScale, m_animator, m_rarityRenderer, m_typeRenderer, m_rarityMaterials,
              m_unitTypeMat, m_towerTypeMat, m_artifactTypeMat, m_mysteryTypeMat);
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
