// A rotating label on an offer that shows another advantage of the booster after each turn.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class DMBoosterTemplate;
class Label;

class RotatingDMTag final : public Component {
  QORV_TYPE(RotatingDMTag, Component)
 public:
  RotatingDMTag();
  ~RotatingDMTag() override;

  void Init(const DMBoosterTemplate& a_template);
  void Animator_ChangeTagText();  // called by the animation after each turn

 private:
  void Show();

  Ref<Label> m_tagText;  // set by the .tree file
  std::vector<std::string> m_bulletPts;
  size_t m_bulletPtIDX = 0;
};

}  // namespace qorv
