// The place of scene objects in their tree. Nothing happens for one that is missing or was destroyed.
#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

struct Transform_Extension {
  // To the place of its parent, unturned and unscaled.
  static void Reset(const Ref<SceneObject>& a_object);
  // Keeps place and rotation in the world. The scale becomes the same on all axes: that of x in the world.
  static void SetParentWorldPositionStays(const Ref<SceneObject>& a_object, const Ref<SceneObject>& a_parent);
};

struct TransformUtils {
  // The first one below the object, itself not included, depth first and in any letter case.
  static SceneObject* FindNode(const Ref<SceneObject>& a_object, std::string_view a_name);
};

}  // namespace qorv
