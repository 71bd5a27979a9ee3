#include "ui/hud/HUDClickBarrier.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"

namespace qorv {

QORV_DESCRIBE(HUDClickBarrier) {
  QORV_FIELDS(m_animator);
}

QORV_DESCRIBE(HUDClickBarrierShade) {}

void HUDClickBarrier::OnCreated() {
  MonoSingleton::OnCreated();
  Hide();
}

void HUDClickBarrier::Register(BlockWorldInteractionBehavior* a_blocker) {
  if (!a_blocker || std::find(m_blockers.begin(), m_blockers.end(), a_blocker) != m_blockers.end()) return;
  m_blockers.push_back(a_blocker);
  if (m_blockers.size() == 1) Show(a_blocker->useInvisibleBarrier);
}

void HUDClickBarrier::Unregister(BlockWorldInteractionBehavior* a_blocker) {
  const auto found = std::find_if(m_blockers.begin(), m_blockers.end(),
                                  [=](const auto& a_held) { return a_held.Peek() == a_blocker; });
  if (found == m_blockers.end()) return;
  m_blockers.erase(found);
  if (m_blockers.empty()) Hide();
}

void HUDClickBarrier::Show(bool a_invisible) {
  m_shown = true;
  UIUtils::SetBool(m_animator, "bInvisible", a_invisible);
  UIUtils::SetBool(m_animator, "bShow", true);
}

void HUDClickBarrier::Hide() {
  UIUtils::SetBool(m_animator, "bShow", false);
  m_shown = false;
  del_OnScreenHidden.Raise();
}

void HUDClickBarrier::OnPointerClick(PointerData& /*a_data*/) {
  del_OnClicked.Raise();
  const auto blockers = m_blockers;  // a copy, because Hide() may change the list
  for (const auto& blocker : blockers) {
    if (blocker) blocker->Hide();
  }
  m_blockers.clear();
  Hide();
}

void HUDClickBarrierShade::OnPointerClick(PointerData& a_data) {
  const SceneObject* parent = Owner().Parent();
  const int next = Owner().Order() + 1;
  HUDClickBarrier* barrier = HUDClickBarrier::HasInstance() ? HUDClickBarrier::Instance() : nullptr;
  if (!parent || next >= parent->ChildCount() || !barrier || !barrier->IsShown()) return;
  const auto* blocker = parent->Child(next)->GetInChildren<BlockWorldInteractionBehavior>();
  const Visual* image = barrier->Get<Visual>();
  if (blocker && blocker->Running() && (!image || image->TakesHits())) barrier->OnPointerClick(a_data);
}

}  // namespace qorv
