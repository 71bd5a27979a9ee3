#include "ui/ranks/RankVictoryPointView.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RankVictoryPointView) {
  type.Add("m_background", &Self::m_background);
  type.Add("m_fill", &Self::m_fill);
  type.Add("m_animator", &Self::m_animator);
}

RankVictoryPointView::RankVictoryPointView() = default;
RankVictoryPointView::~RankVictoryPointView() = default;

void RankVictoryPointView::SetOn(bool /*a_on*/) {
  NotBuilt("RankVictoryPointView::SetOn");
}

void RankVictoryPointView::ShowGain(bool /*a_animate*/) {
  NotBuilt("RankVictoryPointView::ShowGain");
}

void RankVictoryPointView::ShowLoss(bool /*a_animate*/) {
  NotBuilt("RankVictoryPointView::ShowLoss");
}

}  // namespace qorv
