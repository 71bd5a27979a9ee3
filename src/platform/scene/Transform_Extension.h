// Helpers for the position of scene objects in their tree. They do nothing if the object is null or destroyed.
#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

struct Transform_Extension {
  // Resets the local position, rotation and scale.
  static void Reset(const Ref<SceneObject>& a_object);
  // Changes the parent and keeps the position and rotation in the world. The scale becomes uniform, using the x
  // component of the former world scale.
  static void SetParentWorldPositionStays(const Ref<SceneObject>& a_object, const Ref<SceneObject>& a_parent);
};

struct TransformUtils {
  // Searches below the object, depth first, ignoring case. The object itself is not included.
  static SceneObject* FindNode(const Ref<SceneObject>& a_object, std::string_view a_name);
};

}  // namespace qorv
