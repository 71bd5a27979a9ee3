// Lists the activities that add points to the progress bar of a close friend.
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class FadeGroup;
class Label;
class LocalizationText;
class ScrollView;
class SlotDisplayData;
class Visual;

class CloseFriendsAchievementView final : public Component {
  QORV_TYPE(CloseFriendsAchievementView, Component)
 public:
  CloseFriendsAchievementView();
  ~CloseFriendsAchievementView() override;
  void UpdateBaseView(int32_t a_number, const std::string& a_name, const Ref<LocalizationText>& a_description,
                      int32_t a_points, int32_t a_goal);
  void UpdateState(bool a_isComplete, bool a_isInfinite);

  std::string DebugName;  // name of the activity
  int32_t Goal = 0;

 private:
  // Set by the .tree file.
  Ref<Label> m_indexText;
  Ref<Visual> m_decscriptionText;
  Ref<Label> m_pointsText;
  Ref<SceneObject> m_oneOffGO;
  Ref<SceneObject> m_oneOffCompletedGO;
  Ref<SceneObject> m_infinityGO;
};

class CloseFriendsAchievementListView final : public Component {
  QORV_TYPE(CloseFriendsAchievementListView, Component)
 public:
  CloseFriendsAchievementListView();
  ~CloseFriendsAchievementListView() override;
  void UpdateView(const SlotDisplayData& a_slot);
  void OnCloseClicked();
  void OnEnabled() override;

 private:
  Routine ScrollToStartCR();

  // Set by the .tree file.
  Ref<CloseFriendsAchievementView> m_achievementViewTemplate;  // hidden; cloned for each activity
  Ref<ScrollView> m_scrollRect;
  Ref<FadeGroup> m_contentCG;

  std::vector<Ref<CloseFriendsAchievementView>> m_itemViews;
};

}  // namespace qorv
