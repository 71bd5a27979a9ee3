// Added to a tutorial popup: hides its content while it overlaps a window that was opened later, during a fight or in
// the town editor if these were entered later, and while its target is outside the visible part of its list. The player
// has left the place that the tutorial points to.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class GivesWay final : public Component {
  QORV_TYPE(GivesWay, Component)
 public:
  GivesWay();
  ~GivesWay() override;

  // If called before the first frame, a window that does not contain a_target counts as opened later, even if it was
  // open before.
  void SetTarget(const Ref<SceneObject>& a_target) { m_target = a_target; }

  // Returns true if a_target is outside the visible part of its list.
  static bool IsClipped(const SceneObject& a_target);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  bool IsEarlier(const SceneObject& a_window) const;
  bool IsLaterAt(Vector2 a_pixel) const;
  bool IsOverALaterWindow() const;

  Ref<SceneObject> m_target;
  std::vector<Ref<SceneObject>> m_earlierWindows;
  std::vector<Ref<SceneObject>> m_hidden;  // children deactivated by this component
  bool m_isOfAFight = false;
  bool m_isOfTheEditor = false;
};

}  // namespace qorv
