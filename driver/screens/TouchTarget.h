// Something that a finger can touch: a control that is not covered, or an object in the world.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

struct TouchTarget {
  Vector2 at;  // pixels
  const SceneObject* object = nullptr;
  bool isUsable = true;

  std::string Name() const;  // its path in the tree

  static std::vector<TouchTarget> Controls();
  // Returns a tab of the open screens that is not in `a_seen`, such as "Tabs/Towers", and adds it there. Empty if there
  // is none.
  static std::optional<TouchTarget> NextTab(std::vector<std::string>& a_seen);
  // Returns the points and regions of an open map, otherwise the buildings of the town.
  static std::vector<TouchTarget> World();
  static bool IsOnDisplay(Vector2 a_at);
};

}  // namespace qorv
