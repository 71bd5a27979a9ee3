// A mission of the player that records all mission events.
#pragma once

#include <vector>

#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

class PlayerData;

class TestMission {
 public:
  using Events = std::vector<Ref<ServerShared::EventParticipant>>;

  explicit TestMission(PlayerData& a_player);

  // Returns the data of the latest event that contains a T, or null.
  template <class T>
  T* Heard() const {
    for (auto event = heard.rbegin(); event != heard.rend(); ++event) {
      if (T* data = (*event)->GetDataByType<T>()) return data;
    }
    return nullptr;
  }
  // Returns the data of all events that contain a T, oldest first.
  template <class T>
  std::vector<Ref<T>> AllHeard() const {
    std::vector<Ref<T>> all;
    for (const auto& event : heard) {
      if (T* data = event->GetDataByType<T>()) all.emplace_back(data);
    }
    return all;
  }

  struct Listener : ServerShared::Result {
    explicit Listener(Events& a_heard) : heard(a_heard) {}
    bool RunResult(ServerShared::EventParticipant& a_event) override { return heard.emplace_back(&a_event), true; }
    Events& heard;
  };

  Ref<MissionManager> missions;
  Events heard;
};

}  // namespace qorv
