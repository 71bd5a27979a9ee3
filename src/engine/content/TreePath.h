// Paths to objects, components and fields within a tree, as used in content files:
//
//   "#"            the tree's root             "#Icon/Picture"          the component Picture on its child Icon
//   "#Icon/Glow"   Glow below its child Icon   "#Icon/Picture.color.a"  a field, or a part of one, of that component
//   "#/Picture"    a component of the root     "#Icon.active"           a field of the object itself
//
// If several children have the same name, the path refers to the first one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class FieldInfo;

class TreePath {
 public:
  // Returns the object or component at the path, or null if there is none of that class.
  static EngineObject* Find(SceneObject& a_root, std::string_view a_path, const TypeInfo& a_class);
  // Returns the path from the root of the object's tree. Objects without a name, or with the same name as a sibling,
  // are followed by their index among the children: "#List/Row[2]/[0]".
  static std::string Of(const SceneObject& a_object);
  // Returns the first object of that name in the tree, including the root. For fields that store only an object's name.
  static SceneObject* FindNamed(SceneObject& a_root, std::string_view a_name);

  struct Field {
    EngineObject* object = nullptr;
    std::vector<const FieldInfo*> steps;  // the field of `object`, then members within it; empty if not found
  };
  static Field FindField(SceneObject& a_root, std::string_view a_path);
};

}  // namespace qorv
