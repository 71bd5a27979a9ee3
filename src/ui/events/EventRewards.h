// Shows what the player collects in a live event or buys in its market: a meteor is opened, a single resource flies to
// its bar, anything else is revealed one by one.
#pragma once

#include <functional>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class LootTableRewards;
class SafeTemplate;
class SceneObject;

struct EventRewards {
  // Into one; none when nothing was given.
  static Ref<LootTableRewards> Merge(const std::vector<Ref<LootTableRewards>>* a_rewards);

  // While a meteor is opened, a_screen is hidden, and a_onMeteor hears of its begin (true) and end. True when the
  // reveal or a shower has begun.
  static bool Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe, Vector3 a_from,
                   const Ref<SceneObject>& a_screen, std::function<void(bool)> a_onMeteor = nullptr);
};

}  // namespace qorv
