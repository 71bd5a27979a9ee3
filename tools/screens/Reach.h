// All that a finger can touch at this moment: controls of screens that nothing covers, and things of the world.
#pragma once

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
  // Points and regions of an open map; else the buildings.
  static std::vector<Reach> World();
  static bool IsOnDisplay(Vector2 a_at);
};

}  // namespace qorv
