// The card of a unit, tower or crystal, with the colours and the effect of its rarity.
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
  virtual void Clear();  // keeps the portrait

  void OnDestroyed() override;

 protected:
  // Set by the .tree file.
  Ref<Picture> m_portrait;
  Ref<SceneObject> m_rarityFXParent;
  Ref<Picture> m_coverImage;
  Ref<Picture> m_additionalCoverImage;  // only for RARE and above

 private:
  Ref<SceneObject> m_rarityFX;
};

}  // namespace qorv
