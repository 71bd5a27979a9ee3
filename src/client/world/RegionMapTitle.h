// The title of the open region, in the looks of its faction. The top bar holds it and fills it.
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
  // Set in the content: one for each faction, GENERIC first.
  std::vector<Ref<Label>> m_regionNameText;
  std::vector<Ref<SceneObject>> m_regionBGs;
};

}  // namespace qorv
