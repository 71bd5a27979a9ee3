// Requests daily rewards from the order service: whether a reward is available, the reward itself, and the list of
// future rewards. Callbacks are called on the main thread.
//
//   DailyRewardClient::Get().Initialize();  // after each login
//   DailyRewardClient::Get().GetDailyRewards([](bool a_success, const auto& a_results) { ... }, false, 1, true);
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "net/QVWWW.h"
#include "platform/instances/Singleton.h"
#include "store/purchases/Factory.h"

namespace qorv {

class LogSubSystem;

class DailyReward final : public Object {
  QORV_TYPE(DailyReward, Object)
 public:
  static Ref<DailyReward> CreateRewardFromJson(const Json& a_json);  // null if a_json is not a reward
  void OnDeserializedFromJSON();
  static const Factory& RewardFactory();  // the creators in the asset "DailyRewardClient"

  std::string TemplateId;
  int32_t Quantity = 0;
  Ref<Factory::ICreator> Creator;  // null if there is no creator for the id
};

class DailyRewardClient final : public Singleton<DailyRewardClient> {
  QORV_TYPE(DailyRewardClient, Singleton<DailyRewardClient>)
 public:
  static LogSubSystem& SubSys;

  class RewardResults final : public Object {
    QORV_TYPE(RewardResults, Object)
   public:
    std::string rewardKey;
    std::vector<Ref<DailyReward>> chosenRewards;
    std::vector<Ref<DailyReward>> notChosenRewards;
    int32_t activeDay = 0;
    int32_t totalNumberOfDays = 0;
  };
  class Ladder final : public Object {
    QORV_TYPE(Ladder, Object)
   public:
    std::vector<Ref<DailyReward>> availableRewards;
    std::vector<Ref<DailyReward>> issuedRewards;
  };
  class Schedule final : public Object {
    QORV_TYPE(Schedule, Object)
   public:
    bool hasReward = false;
    int32_t activeDay = 0;
    int64_t millisecondsToNext = 0;
    std::map<int32_t, Ref<Ladder>> ladder;  // by day
  };

  using HasDailyRewardCallback =
      std::function<void(bool a_success, bool a_hasReward, int32_t a_activeDay, int32_t a_totalNumberOfDays)>;
  using GetRewardsCallback = std::function<void(bool a_success, const Ref<RewardResults>& a_results)>;
  using GetRewardScheduleCallback = std::function<void(bool a_success, const Ref<Schedule>& a_result)>;

  // Cancels pending requests without calling their callbacks.
  void Initialize();

  void HasDailyReward(HasDailyRewardCallback a_callback);
  void GetDailyRewards(GetRewardsCallback a_callback, bool a_allowDuplicates, int32_t a_consumableRewardItems,
                       bool a_sendToMailbox);
  void GetDailyRewardSchedule(GetRewardScheduleCallback a_callback);  // a_callback may be null

 private:
  Ref<QVWWW::Request> Post(const char* a_method, WebForm a_form) const;
  static Routine HasDailyRewardCR(Ref<QVWWW::Request> a_request, HasDailyRewardCallback a_callback);
  static Routine GetDailyRewardsCR(Ref<QVWWW::Request> a_request, GetRewardsCallback a_callback);
  static Routine GetDailyRewardScheduleCR(Ref<QVWWW::Request> a_request, GetRewardScheduleCallback a_callback);

  std::string m_serverBaseURL;
};

}  // namespace qorv
