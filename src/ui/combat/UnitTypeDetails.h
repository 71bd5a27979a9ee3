// The details of a unit that its info button in the army bar opens before the fight: name, description, level, and the
// bonuses of its crystal sets.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class CitizenData;
class Label;
class LocalizedText;
class Picture;
class TowerDataTemplate;
class UnitTemplate;

class UnitTypeDetails final : public Component {
  QORV_TYPE(UnitTypeDetails, Component)
 public:
  UnitTypeDetails();
  ~UnitTypeDetails() override;

  void SetupUnitVsTowersRecommendations(UnitTemplate* a_unit);  // displays the level only if the player owns the unit
  void SetupTowerVsUnitsRecommendations(TowerDataTemplate* a_tower);
  void SetCrystalSetDetails(CitizenData* a_citizen);

  // Called by name from .tree and .graph files.
  void Show() { Owner().SetActive(true); }
  void Hide() { Destroy(&Owner()); }

 private:
  // Set by the .tree file.
  Ref<LocalizedText> m_unitName;
  Ref<LocalizedText> m_unitDescription;
  Ref<Picture> m_levelBG;
  Ref<Label> m_levelText;
  Ref<SceneObject> m_crystalSetContainerGO;
  Ref<SceneObject> m_crystalSet1ContainerGO;
  Ref<SceneObject> m_crystalSet2ContainerGO;
  std::vector<Ref<Picture>> m_crystalSetImages;
  std::vector<Ref<Label>> m_crystalSetDescs;  // next to m_crystalSetImages
};

}  // namespace qorv
