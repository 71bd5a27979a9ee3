// On a popup of a lesson: hides what it shows while a window that came later lies below it, and in a fight that began
// after it. The player has gone there by himself, and looks at that.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class GivesWay final : public Component {
  QORV_TYPE(GivesWay, Component)
 public:
  GivesWay();
  ~GivesWay() override;

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool IsOverALaterWindow() const;

  std::vector<Ref<SceneObject>> m_earlierWindows;
  bool m_isOfAFight = false;
};

}  // namespace qorv
