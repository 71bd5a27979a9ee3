// The 3D model of an artifact for screens. Its materials show the rarity and the type.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/safes/DMBoosterManager.h"

namespace qorv {

class Animator;
class Drawn;
class Material;

class UITokenModel final : public Component {
  QORV_TYPE(UITokenModel, Component)
 public:
  UITokenModel();
  ~UITokenModel() override;

  void Init(Enums::RARITY a_rarity, DMBoosterTemplate::BoosterType a_type);

  // Position, angles and scale of the model on inspection screens and in offers.
  Vector3 m_inspectionUnitPositionOffset;
  Vector3 m_inspectionUnitRotationOffset;
  Vector3 m_inspectionUnitScale{30, 30, 30};
  Vector3 m_dmOfferOffset;
  Vector3 m_dmOfferRotationOffset;
  Vector3 m_dmOfferScale{30, 30, 30};

 private:
  Ref<Animator> m_animator;
  Ref<Drawn> m_rarityRenderer;
  Ref<Drawn> m_typeRenderer;
  std::vector<Ref<Material>> m_rarityMaterials;  // by rarity; the last one is for the highest
  Ref<Material> m_unitTypeMat;
  Ref<Material> m_towerTypeMat;
  Ref<Material> m_artifactTypeMat;
  Ref<Material> m_mysteryTypeMat;
};

}  // namespace qorv
