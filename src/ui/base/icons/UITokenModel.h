// The model of an artifact that screens show; its materials tell the rarity and the kind.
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

  // Where it stands before the camera, in an inspection and in an offer.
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
  std::vector<Ref<Material>> m_rarityMaterials;  // the last one is that of the rarest
  Ref<Material> m_unitTypeMat;
  Ref<Material> m_towerTypeMat;
  Ref<Material> m_artifactTypeMat;
  Ref<Material> m_mysteryTypeMat;
};

}  // namespace qorv
