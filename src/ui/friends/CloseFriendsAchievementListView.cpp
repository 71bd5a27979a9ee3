#include "ui/friends/CloseFriendsAchievementListView.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsAchievementView) {
  QORV_FIELDS(m_indexText, m_decscriptionText, m_pointsText, m_oneOffGO, m_oneOffCompletedGO, m_infinityGO);
}
QORV_DESCRIBE(CloseFriendsAchievementListView) {
  QORV_FIELDS(m_achievementViewTemplate, m_scrollRect, m_contentCG);
  QORV_METHODS(OnCloseClicked);
}

CloseFriendsAchievementView::CloseFriendsAchievementView() = default;
CloseFriendsAchievementView::~CloseFriendsAchievementView() = default;

void CloseFriendsAchievementView::UpdateBaseView(int32_t a_number, const std::string& a_name,
                                                 const Ref<LocalizationText>& a_description, int32_t a_points,
                                                 int32_t a_goal) {
  DebugName = a_name;
  Goal = a_goal;
  if (m_indexText) m_indexText->SetText(std::to_string(a_number));
  UIUtils::SetText(m_decscriptionText, a_description);
  if (m_pointsText) m_pointsText->SetText(std::to_string(a_points) + " Points");
}
void CloseFriendsAchievementView::UpdateState(bool a_isComplete, bool a_isInfinite) {
  UIUtils::SetActive(m_oneOffGO, !a_isInfinite);
  UIUtils::SetActive(m_oneOffCompletedGO, a_isComplete);
  UIUtils::SetActive(m_infinityGO, a_isInfinite);
}

CloseFriendsAchievementListView::CloseFriendsAchievementListView() = default;
CloseFriendsAchievementListView::~CloseFriendsAchievementListView() = default;

void CloseFriendsAchievementListView::UpdateView(const SlotDisplayData& a_slot) {
  const RewardProgressBarInstance* bar = a_slot.m_rewardProgressBar.Get();
  const RewardProgressBarTemplate* authored = bar ? bar->Template() : nullptr;
  if (m_itemViews.empty() && authored && m_achievementViewTemplate) {
    SceneObject& line = m_achievementViewTemplate->Owner();
    for (const auto& activity : authored->m_activities) {
      const Ref<SceneObject> copy = SceneObject::Clone(line);
      copy->SetParent(line.Parent(), Keep::Local);
      copy->SetActive(true);
      auto* view = copy->Get<CloseFriendsAchievementView>();
      m_itemViews.push_back(view);
      view->UpdateBaseView(static_cast<int32_t>(m_itemViews.size()), activity->m_debugName, activity->m_description,
                           activity->m_progressAmt, activity->m_goal);
    }
    if (Owner().Shown()) Start(ScrollToStartCR());
  }
  for (const auto& view : m_itemViews) {
    const auto* activity = bar ? bar->LookupActivityByName(view->DebugName) : nullptr;
    view->UpdateState(activity && activity->Progress() >= view->Goal, false);
  }
}
void CloseFriendsAchievementListView::OnCloseClicked() {
  Owner().SetActive(false);
}

void CloseFriendsAchievementListView::OnEnabled() {
  if (!m_itemViews.empty()) Start(ScrollToStartCR());
}
// Hides the list until the layout has placed its lines.
Routine CloseFriendsAchievementListView::ScrollToStartCR() {
  if (m_contentCG) m_contentCG->SetOpacity(0);
  co_await EndOfFrame();
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
  if (m_contentCG) m_contentCG->SetOpacity(1);
}

}  // namespace qorv
