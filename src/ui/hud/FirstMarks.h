// The badges around the town of somebody who has just begun: each of them is true, but nobody can follow five at once.
// One shows, that of what matters most; when it was seen, the next one comes.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class FirstMarks final : public Component {
  QORV_TYPE(FirstMarks, Component)
 public:
  void OnLateFrame() override;

 private:
  std::vector<Ref<SceneObject>> m_marks;  // the first matters most
  int32_t m_untilLevel = 0;               // of the town
};

}  // namespace qorv
