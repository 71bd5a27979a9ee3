// On a popup of a lesson: hides what it shows while it lies over a window that came later, and in a fight that began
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

  // Before the first frame: a window that already covers what it points at counts as one that came later.
  void PointsAt(const Ref<SceneObject>& a_target) { m_target = a_target; }

  void OnStarted() override;
  void OnFrame() override;

 private:
  bool IsEarlier(const SceneObject& a_window) const;
  bool IsLaterAt(Vector2 a_pixel) const;
  bool IsOverALaterWindow() const;

  Ref<SceneObject> m_target;
  std::vector<Ref<SceneObject>> m_earlierWindows;
  std::vector<Ref<SceneObject>> m_hidden;  // what it shows otherwise
  bool m_isOfAFight = false;
};

}  // namespace qorv
