// What the info button of a unit in the army bar shows before the fight: name, kind, level, and the sets of crystals
// that strengthen it.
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

  void SetupUnitVsTowersRecommendations(UnitTemplate* a_unit);  // one that the player owns
  void SetupTowerVsUnitsRecommendations(TowerDataTemplate* a_tower);
  void SetCrystalSetDetails(CitizenData* a_citizen);

  // Called by name.
  void Show() { Owner().SetActive(true); }
  void Hide() { Destroy(&Owner()); }

 private:
  // Set in the tree.
  Ref<LocalizedText> m_unitName;
  Ref<LocalizedText> m_unitDescription;
  Ref<Picture> m_levelBG;
  Ref<Label> m_levelText;
  Ref<SceneObject> m_crystalSetContainerGO;
  Ref<SceneObject> m_crystalSet1ContainerGO;
  Ref<SceneObject> m_crystalSet2ContainerGO;
  std::vector<Ref<Picture>> m_crystalSetImages;
  std::vector<Ref<Label>> m_crystalSetDescs;  // beside them
};

}  // namespace qorv
