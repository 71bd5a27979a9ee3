// In the newspaper: the live event that matters most to the player now.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class Label;
class Picture;
class QorvEventInstance;

class EventNewsEntry final : public NewspaperEntry {
  QORV_TYPE(EventNewsEntry, NewspaperEntry)
 public:
  EventNewsEntry();
  ~EventNewsEntry() override;

  bool Init() override;
  void OnClicked() override;

  // Each shows the first event of its kind, if there is one.
  bool SetupCollectReward();
  bool SetupNewEvent();
  bool SetupEndingEvent();
  bool SetupCurrentEvent();
  bool SetupPreviewEvent();
  void SetupEventPanel(const QorvEventInstance& a_event);
  void SetupActiveView(bool a_active);

  void OnEnabled() override;

 private:
  enum class View { Rewards, Running, ComingSoon };
  bool SetupFirst(const std::vector<Ref<QorvEventInstance>>& a_events, View a_view);
  void ShowView(View a_view);
  Routine UpdateTimeCR();

  // Set in the tree; each may be missing.
  Ref<SceneObject> m_activeTransform;
  Ref<SceneObject> m_rewardsAvailableTransform;
  Ref<Label> m_rewardsAvailableTimeTxt;
  Ref<SceneObject> m_activeEventTransform;
  Ref<Label> m_activeEventTimeTxt;
  Ref<SceneObject> m_comingSoonTransform;
  Ref<Label> m_eventTitleTxt;
  Ref<Picture> m_eventBannerImg;
  Ref<SceneObject> m_noEventsTransform;

  Ref<QorvEventInstance> m_displayingEvent;
  RoutineHandle m_timeCR;
};

}  // namespace qorv
