// All that a finger can touch at this moment: controls of screens that nothing covers, and things of the world.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

struct Reach {
  Vector2 at;  // pixels
  const SceneObject* object = nullptr;
  bool isUsable = true;

  std::string Name() const;  // its path in its tree

  static std::vector<Reach> Controls();
  // A tab of the open screens that is not among those seen, as "Tabs/Towers", which it joins; else none.
  static std::optional<Reach> NextTab(std::vector<std::string>& a_seen);
  // Points and regions of an open map; else the buildings.
  static std::vector<Reach> World();
  static bool IsOnDisplay(Vector2 a_at);
};

}  // namespace qorv
