// Explains the bonuses of a crystal set for two and for three equipped pieces.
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

  // Called by name from .tree and .graph files.
  void OnClose();

 private:
  void InitCommon(int32_t a_setID);

  // Set by the .tree file.
  Ref<Label> m_twoSetDescriptionText;
  Ref<Label> m_threeSetDescriptionText;
  std::vector<Ref<Picture>> m_twoSetImages;
  std::vector<Ref<Picture>> m_threeSetImages;
  Ref<SceneObject> m_threeSetParent;
};

}  // namespace qorv
