// The player's score in a live event, which counts on the leaderboard of a world event. Ranks are rewarded after the
// event has ended.
#pragma once

#include "simulation/world/events/QorvEventComponentInstance.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

class EventLeaderboard;
class QorvEventLeaderboardComponentTemplate;

class QorvEventLeaderboardComponentInstance : public QorvEventComponentInstance {
  QORV_TYPE(QorvEventLeaderboardComponentInstance, QorvEventComponentInstance)
 public:
  // The order matters: IncrementActiveStatus adds 1 to the number and stops at Ended, so Ended
  // must remain the last value.
  enum class ActiveStatus : int32_t { Joined, Active, Ended };
  static LogSubSystem& SubSys;

  QorvEventLeaderboardComponentInstance();
  explicit QorvEventLeaderboardComponentInstance(QorvEventLeaderboardComponentTemplate& a_template);
  // Sets the ID only. The template is looked up on first use, and the score is 0 until there is a
  // progress bar.
  explicit QorvEventLeaderboardComponentInstance(int32_t a_componentId) { m_componentId = a_componentId; }
  explicit QorvEventLeaderboardComponentInstance(QSJsonReader& a_reader);
  ~QorvEventLeaderboardComponentInstance() override;

  QorvEventLeaderboardComponentTemplate* Template() const;  // may return null
  int32_t Score() const { return m_progressBarInstance ? m_progressBarInstance->Progress() : 0; }
  void ProcessEvent(ServerShared::EventParticipant& a_participant);
  // Reports without checking that the score has changed; ProcessEvent calls it only after a rise.
  void OnScoreUpdated();

  ActiveStatus GetActiveStatus() const { return m_activeStatus; }
  void IncrementActiveStatus();  // notifies the server

  Ref<EventLeaderboard> GetLeaderboard() const;  // may return null
  bool CanCollectRewards() const;
  void CollectReward(RewardsCallback a_callback);  // check CanCollectRewards first
  // Differs from CollectReward only in the name of the server call. It does not check
  // CanCollectRewards either.
  void CSRCollectReward(RewardsCallback a_callback);

  Ref<RewardProgressBarInstance> m_progressBarInstance;  // may be null
  ActiveStatus m_activeStatus = ActiveStatus::Joined;
  // Part of the record. Once it is set, CanCollectRewards returns false and both collect methods
  // call back with null.
  bool m_collectedRewards = false;

 private:
  void Collect(const std::string& a_call, RewardsCallback a_callback);

  // Mutable so that the const method Template() can store what it has found.
  mutable Ref<QorvEventLeaderboardComponentTemplate> m_template;
};
QORV_ENUM(QorvEventLeaderboardComponentInstance::ActiveStatus)

// --- Messages that tell the server which scores have changed ---

class LeaderboardInstanceData : public QorvEventInstanceIdentifier {
  QORV_TYPE(LeaderboardInstanceData, QorvEventInstanceIdentifier)
 public:
  LeaderboardInstanceData() = default;
  LeaderboardInstanceData(const QorvEventInstanceIdentifier& a_event, int32_t a_componentID)
      : QorvEventInstanceIdentifier(a_event), ComponentID(a_componentID) {}
  // Unlike Matches, this treats two missing end times as equal, because two empty optionals
  // compare equal. It also compares the component, so two leaderboards of one event stay separate
  // entries.
  bool IsSame(const LeaderboardInstanceData& a_other) const {
    return TemplateId == a_other.TemplateId && GMTActiveEndTime == a_other.GMTActiveEndTime &&
           ComponentID == a_other.ComponentID;
  }

  int32_t ComponentID = 0;
};

class QorvEventWorldEventTaskUploadMessage : public Object {
  QORV_TYPE(QorvEventWorldEventTaskUploadMessage, Object)
 public:
  using Entries = std::vector<Ref<LeaderboardInstanceData>>;
  // Takes the list by value and moves it, so a caller that gives up its list avoids a copy. The
  // entries themselves are shared references.
  explicit QorvEventWorldEventTaskUploadMessage(Entries a_entries) : LeaderboardInstanceDatas(std::move(a_entries)) {}

  Entries LeaderboardInstanceDatas;
};

}  // namespace qorv
