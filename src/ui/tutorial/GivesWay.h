// On a popup of a lesson: hides what it shows while a window that came later lies below it, and in a fight that began
// after it. The player has gone there by himself, and looks at that.
#pragma once

#include <cstdint>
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

  // The words of a lesson are hidden right now: its time stands still.
  static bool AreWordsHidden() { return s_hiddenWords > 0; }

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool IsEarlier(const SceneObject& a_window) const;
  bool IsOverALaterWindow() const;
  void Show(bool a_isShown);

  Ref<SceneObject> m_target;
  std::vector<Ref<SceneObject>> m_earlierWindows;
  bool m_isOfAFight = false;
  bool m_isHidden = false;

  static int32_t s_hiddenWords;
};

}  // namespace qorv
