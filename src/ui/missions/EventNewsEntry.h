// Newspaper entry for the most relevant live event.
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

  // Each shows the first event of its kind and returns true, or returns false if there is none.
  bool SetupCollectReward();
  bool SetupNewEvent();
  bool SetupEndingEvent();
  bool SetupCurrentEvent();
  bool SetupPreviewEvent();
  void SetupEventPanel(const QorvEventInstance& a_event);
  void SetupActiveView(bool a_active);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  enum class View { Rewards, Running, ComingSoon };
  bool SetupFirst(const std::vector<Ref<QorvEventInstance>>& a_events, View a_view);
  void ShowView(View a_view);
  void ShowNoEvents();
  Routine UpdateTimeCR();

  // Set by the .tree file. Each may be null.
  Ref<SceneObject> m_activeTransform;
  Ref<SceneObject> m_rewardsAvailableTransform;
  Ref<Label> m_rewardsAvailableTimeTxt;
  Ref<SceneObject> m_activeEventTransform;
  Ref<Label> m_activeEventTimeTxt;
  Ref<SceneObject> m_comingSoonTransform;
  Ref<Label> m_eventTitleTxt;
  Ref<Picture> m_eventBannerImg;
  Ref<SceneObject> m_noEventsTransform;
  Ref<Label> m_noEventsTxt;

  Ref<QorvEventInstance> m_displayingEvent;
  RoutineHandle m_timeCR;
};

}  // namespace qorv
