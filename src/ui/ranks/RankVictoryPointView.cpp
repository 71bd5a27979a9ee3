#include "ui/ranks/RankVictoryPointView.h"

#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RankVictoryPointView) {
  QORV_FIELDS(m_background, m_fill, m_animator);
}

RankVictoryPointView::RankVictoryPointView() = default;
RankVictoryPointView::~RankVictoryPointView() = default;

void RankVictoryPointView::OnEnabled() {
  Start(ShowWhenReadyCR());
}
// Sets the state again, because the animator starts later and shows an empty point.
Routine RankVictoryPointView::ShowWhenReadyCR() {
  co_await While([this] { return m_animator && !m_animator->Ready(); });
  SetOn(m_on);
}

void RankVictoryPointView::SetOn(bool a_on) {
  m_on = a_on;
  Show(a_on ? "On" : "Off");
}
void RankVictoryPointView::ShowGain(bool a_animate) {
  m_on = true;
  Show(a_animate ? "Gain" : "On");
}
void RankVictoryPointView::ShowLoss(bool a_animate) {
  m_on = false;
  Show(a_animate ? "Loss" : "Off");
}

void RankVictoryPointView::Show(const char* a_trigger) {
  if (m_animator) {
    UIUtils::SetTrigger(m_animator, a_trigger);
  } else if (m_fill) {
    m_fill->Owner().SetLocalScale(m_on ? Vector3(1, 1, 1) : Vector3());
  }
}

}  // namespace qorv
