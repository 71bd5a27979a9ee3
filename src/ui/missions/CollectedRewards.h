// Shows what the player collects on a screen of progress: several things are shown one by one in the reveal, a single
// resource flies to its bar.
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
  // It is done, and its reward was not taken.
  static bool Waits(MissionInstance& a_mission);
  static bool WaitsInAny(const std::vector<Ref<MissionGroupInstance>>& a_groups);  // also of one of their missions

  // The crate that a mission brings; none for other rewards.
  static Ref<SafeTemplate> CrateOf(const MissionInstance& a_mission);
  static SafePrefabType KindOf(const Ref<SafeTemplate>& a_crate);

  struct Source {
    Vector3 place;
    ResourceShowerSettings* shower = nullptr;
  };
  static void Fly(const ResourceReward& a_reward, const Source& a_source);
  // True: the reveal has opened, and calls back when it is closed.
  static bool Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_crate, const Source& a_source,
                   int32_t a_forcedPvPBand, std::function<void()> a_onClosed);

  // Whoever closes a screen and opens it again meets missions whose answer is still under way.
  static bool IsRequested(const MissionInstance& a_mission);
  static void Request(const Ref<MissionInstance>& a_mission,
                      std::function<void(const Ref<LootTableRewards>&)> a_onAnswer);
};

}  // namespace qorv
