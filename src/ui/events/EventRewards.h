// Shows rewards that were collected in a live event or bought in its shop: meteors in OpenMeteorUI, a single resource
// by flying to its bar, everything else in SafeOpenUI.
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
  // Combines all rewards into one object; null if there are none.
  static Ref<LootTableRewards> Merge(const std::vector<Ref<LootTableRewards>>* a_rewards);

  // While OpenMeteorUI is open, a_screen is hidden. a_onMeteor is called with true when it opens and with false when it
  // closes. Returns true if SafeOpenUI was opened or a resource flies to its bar.
  static bool Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe, Vector3 a_from,
                   const Ref<SceneObject>& a_screen, std::function<void(bool)> a_onMeteor = nullptr);
};

}  // namespace qorv
