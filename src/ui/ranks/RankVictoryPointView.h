// One victory point below a rank icon, either filled or empty.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Picture;
class Routine;

class RankVictoryPointView final : public Component {
  QORV_TYPE(RankVictoryPointView, Component)
 public:
  RankVictoryPointView();
  ~RankVictoryPointView() override;

  bool On() const { return m_on; }
  void SetOn(bool a_on);  // changes the state without an animation

  void ShowGain(bool a_animate);
  void ShowLoss(bool a_animate);

  void OnEnabled() override;

 private:
  void Show(const char* a_trigger);
  Routine ShowWhenReadyCR();

  // Set by the .tree file.
  Ref<Picture> m_background;
  Ref<Picture> m_fill;
  Ref<Animator> m_animator;  // may be null
  bool m_on = false;
};

}  // namespace qorv
