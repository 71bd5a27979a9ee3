// Banners for progress in live events. Icons fly in while the progress counts up, towards the next reward or to a new
// rank on the leaderboard.
#pragma once

#include <vector>

#include "simulation/world/events/QorvEventTemplate.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/ProgressNotificationUI.h"

namespace qorv {

class Leaderboard;
class QorvEventInstance;
class QorvEventThermometerComponentInstance;
class ResourceShower;
class ScoreData;

class EventProgressBanner : public ProgressNotificationUI {
  QORV_TYPE(EventProgressBanner, ProgressNotificationUI)
 public:
  using EventData = ProgressNotificationManager::EventData;
  // The icon that flies in for events with this resource type.
  struct ShowerOverride {
    QORV_STRUCT(ShowerOverride)
    QorvEventTemplate::ResourceOverrideType m_resource = QorvEventTemplate::ResourceOverrideType::NONE;
    int32_t m_resourceSpriteTID = 0;
  };

  EventProgressBanner();
  ~EventProgressBanner() override;

  void OnClicked();
  void OnFinishIntro() override {}  // stays open until the progress is counted

 protected:
  bool Begin(const EventData& a_data);  // returns false and closes the banner if the event is not active
  int32_t IconOfEvent() const;          // 0 if there is none
  std::string TitleOfEvent() const;
  Routine AnimateCR(SceneObject* a_target, float a_secondsBeforeCount);
  virtual Routine CountUpCR() = 0;

  // Set by the .tree file.
  float m_animateTime = 1;
  Ref<ResourceShower> m_resourceShower;
  std::vector<Ref<SceneObject>> m_locationTransforms;  // where the icons start, by the source of the progress
  std::vector<ShowerOverride> m_showerOverrides;

  Ref<QorvEventInstance> m_qorvEvent;
  int32_t m_gain = 0;
  Enums::ActivitySource m_source = Enums::ActivitySource::None;
  bool m_showerComplete = false;
};

class ProgressNotificationEventUI final : public EventProgressBanner {
  QORV_TYPE(ProgressNotificationEventUI, EventProgressBanner)
 public:
  using ProgressNotificationUI::Init;
  void Init(const EventData& a_data);

 private:
  Routine CountUpCR() override;
  void OfferReward(int32_t a_step) const;
  int32_t StepAt(float a_progress) const;  // index of the next reward, or of the last one if all are reached
  void ShowProgress(float a_progress, int32_t a_step, bool a_updateString);

  // Set by the .tree file.
  Ref<Visual> m_progressBarText;
  Ref<Picture> m_progressBarImage;
  Ref<Visual> m_totalGoalText;
  Ref<Picture> m_ticketImage;

  Ref<QorvEventThermometerComponentInstance> m_thermometer;
};

class ProgressNotificationLeaderboardEventUI final : public EventProgressBanner {
  QORV_TYPE(ProgressNotificationLeaderboardEventUI, EventProgressBanner)
 public:
  using ProgressNotificationUI::Init;
  ProgressNotificationLeaderboardEventUI();
  ~ProgressNotificationLeaderboardEventUI() override;
  void Init(const EventData& a_data);

 private:
  Routine LoadBoardCR();
  bool FindRanks();
  Routine CountUpCR() override;
  void ShowView(bool a_isShown);

  // Set by the .tree file.
  Ref<SceneObject> m_showerEndPoint;
  Ref<SceneObject> m_containerObject;
  Ref<Visual> m_leaderboardRankText;
  Ref<Visual> m_leaderboardStarsText;
  Ref<Visual> m_leaderboardTownNameText;
  float m_delayBeforeAnimateIncrease = 1.5f;

  Ref<Leaderboard> m_leaderboard;
  Ref<ScoreData> m_scoreData;  // the player's own score
  int32_t m_previousRank = -1;
  int32_t m_currentRank = -1;
};

}  // namespace qorv
