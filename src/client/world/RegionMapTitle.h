// The title of the open region, with a different style for each faction. Part of the top bar.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Label;
class LocalizationText;

class RegionMapTitle final : public Component {
  QORV_TYPE(RegionMapTitle, Component)
 public:
  RegionMapTitle();
  ~RegionMapTitle() override;

  void Init(const Ref<LocalizationText>& a_text, Enums::FACTION a_faction);

 private:
  // Set by the .tree file. One entry per faction, starting with GENERIC.
  std::vector<Ref<Label>> m_regionNameText;
  std::vector<Ref<SceneObject>> m_regionBGs;
};

}  // namespace qorv
