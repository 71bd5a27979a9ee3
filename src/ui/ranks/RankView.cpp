#include "ui/ranks/RankView.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RankView) {
  QORV_FIELDS(m_TitleGO, m_TitleText, m_flavorText, m_animator, m_iconAnimator, m_particleEffectGOs, m_levelPips);
  QORV_METHODS(PulsePip, Animator_HideSelf, Animator_AdjustVictoryPointsLeft);
}

RankView::RankView() = default;
RankView::~RankView() = default;

void RankView::Init(PvPBandTemplate& a_bandTemplate) {
  m_bandTemplate = &a_bandTemplate;
  UIUtils::SetText(m_TitleText, a_bandTemplate.DisplayName);
  UIUtils::SetText(m_flavorText, a_bandTemplate.FlavorText);
  if (!m_levelPips) return;
  for (int32_t i = 0; i < std::min(c_pips, m_levelPips->ChildCount()); ++i) {
    m_levelPips->Child(i)->SetActive(i < a_bandTemplate.VictoryPointsNeeded);
  }
}

void RankView::OnEnabled() {
  AllowLeveling(m_allowLeveling);
  if (!m_bandTemplate) return;
  UIUtils::SetInteger(m_animator, "NumVictoryPointsForPromotion", m_bandTemplate->VictoryPointsNeeded);
}

void RankView::AllowLeveling(bool a_allow) {
  m_allowLeveling = a_allow;
  UIUtils::SetBool(m_animator, "AllowLeveling", a_allow);
}
void RankView::WaitForClick(bool a_wait) {
  UIUtils::SetBool(m_animator, "WaitForClick", a_wait);
}
void RankView::ShowTitle(bool a_show) {
  UIUtils::SetActive(m_TitleGO, a_show);
}
void RankView::ShowFlavorText(bool a_show) {
  UIUtils::SetActive(m_flavorText, a_show);
}
void RankView::AnimateIcon(bool a_animate) {
  UIUtils::SetEnabled(m_iconAnimator, a_animate);
}
void RankView::AnimateBG(bool a_animate) {
  for (const Ref<SceneObject>& effect : m_particleEffectGOs) UIUtils::SetActive(effect, a_animate);
}

// --- Victory points ---

std::vector<Animator*> RankView::PipAnimators() const {
  return m_levelPips ? m_levelPips->GetAllInChildren<Animator>(true) : std::vector<Animator*>();
}
void RankView::PulsePips(bool a_pulse) {
  for (Animator* pip : PipAnimators()) pip->SetEnabled(a_pulse);
}
void RankView::PulsePip(int32_t a_level) {
  const std::vector<Animator*> pips = PipAnimators();
  const auto index = static_cast<size_t>(a_level) - 1;
  if (index < pips.size()) pips[index]->SetEnabled(true);
}
void RankView::HidePips() {
  if (!m_levelPips) return;
  for (int32_t i = 0; i < m_levelPips->ChildCount(); ++i) m_levelPips->Child(i)->SetActive(false);
}
void RankView::Animator_AdjustVictoryPointsLeft(int32_t a_delta) {
  const int32_t left = UIUtils::GetInteger(m_animator, "VictoryPointDelta");
  UIUtils::SetInteger(m_animator, "VictoryPointDelta", left + a_delta);
}

}  // namespace qorv
