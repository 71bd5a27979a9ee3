// A label on an offer that turns, and says another good thing of the booster each time.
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
  void Animator_ChangeTagText();  // at each turn

 private:
  void Show();

  Ref<Label> m_tagText;  // set in the tree
  std::vector<std::string> m_bulletPts;
  size_t m_bulletPtIDX = 0;
};

}  // namespace qorv
