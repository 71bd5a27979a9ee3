// Requests and shows the rewards of missions. SafeOpenUI shows the contents of crates; a single resource flies to its
// resource bar.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class LootTableRewards;
class MissionGroupInstance;
class MissionInstance;
class ResourceReward;
class ResourceShowerSettings;
class SafeTemplate;
enum class SafePrefabType : int32_t;

struct CollectedRewards {
  // True if the mission is complete and its reward was not collected.
  static bool IsUncollected(MissionInstance& a_mission);
  // Also checks the missions of each group.
  static bool HasUncollected(const std::vector<Ref<MissionGroupInstance>>& a_groups);

  // Returns the crate that the mission gives as its reward; null for other rewards.
  static Ref<SafeTemplate> CrateOf(const MissionInstance& a_mission);
  static SafePrefabType KindOf(const Ref<SafeTemplate>& a_crate);

  struct Source {
    Vector3 place;
    ResourceShowerSettings* shower = nullptr;
  };
  static void Fly(const ResourceReward& a_reward, const Source& a_source);
  // Returns true if SafeOpenUI was opened. Only then is a_onClosed called, when it closes.
  static bool Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_crate, const Source& a_source,
                   int32_t a_forcedPvPBand, std::function<void()> a_onClosed);

  // True while a request for the mission's reward is pending, even if the screen was closed and opened again.
  static bool IsRequested(const MissionInstance& a_mission);
  static void Request(const Ref<MissionInstance>& a_mission,
                      std::function<void(const Ref<LootTableRewards>&)> a_onAnswer);
};

}  // namespace qorv
