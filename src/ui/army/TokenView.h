// The card of a unit, a tower or a crystal, with the colours and the effect of its rarity. Forty screens show it.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CrystalInstance;
class DefenseTowerUnitData;
class Picture;
class TowerDataTemplate;
class UnitTemplate;

class TokenView : public Component {
  QORV_TYPE(TokenView, Component)
 public:
  void Init(Enums::RARITY a_rarity);
  void Init(CitizenData* a_citizenData);
  void Init(UnitTemplate* a_unitTemplate, bool a_showRarity, bool a_setPortrait);
  void Init(DefenseTowerUnitData* a_towerData, bool a_setPortrait);
  void Init(TowerDataTemplate* a_towerTemplate, bool a_showRarity, bool a_setPortrait);
  void Init(CrystalInstance* a_crystal);
  void CreateTokenRarityFX(Enums::RARITY a_rarity);
  virtual void Clear();  // all but the portrait

  void OnDestroyed() override;

 protected:
  // Set in the tree.
  Ref<Picture> m_portrait;
  Ref<SceneObject> m_rarityFXParent;
  Ref<Picture> m_coverImage;
  Ref<Picture> m_additionalCoverImage;  // of the higher rarities

 private:
  Ref<SceneObject> m_rarityFX;
};

}  // namespace qorv
