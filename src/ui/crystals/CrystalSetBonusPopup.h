// Explains what a set of crystals gives when two or three of them are in place.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class CrystalInstance;
class CrystalSlotSetIDData;
class Label;
class Picture;

class CrystalSetBonusPopup final : public Component {
  QORV_TYPE(CrystalSetBonusPopup, Component)
 public:
  void Init(CrystalInstance* a_crystal);
  void Init(CrystalSlotSetIDData* a_crystalSlotSetData);

  // Called by name.
  void OnClose();

 private:
  void InitCommon(int32_t a_setID);

  // Set in the tree.
  Ref<Label> m_twoSetDescriptionText;
  Ref<Label> m_threeSetDescriptionText;
  std::vector<Ref<Picture>> m_twoSetImages;
  std::vector<Ref<Picture>> m_threeSetImages;
  Ref<SceneObject> m_threeSetParent;
};

}  // namespace qorv
