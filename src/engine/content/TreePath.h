// Names inside a tree, as authored files write them:
//
//   "#"            the tree's root             "#Icon/Picture"          the component Picture on its child Icon
//   "#Icon/Glow"   Glow below its child Icon   "#Icon/Picture.color.a"  a field, or a part of one, of that component
//   "#/Picture"    a component of the root     "#Icon.active"           a field of the object itself
//
// Of several children with one name the first is meant.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class FieldInfo;

class TreePath {
 public:
  // The object or component that fits the class; none when there is none.
  static EngineObject* Find(SceneObject& a_root, std::string_view a_path, const TypeInfo& a_class);
  // From the top of its tree. Objects without a name, or with that of a sibling, carry their place among the children:
  // "#List/Row[2]/[0]".
  static std::string Of(const SceneObject& a_object);
  // The first of that name in the whole tree, the root itself too; for fields that know objects by name alone.
  static SceneObject* FindNamed(SceneObject& a_root, std::string_view a_name);

  struct Field {
    EngineObject* object = nullptr;
    std::vector<const FieldInfo*> steps;  // the field, and below it those of structures; empty: there is none
  };
  static Field FindField(SceneObject& a_root, std::string_view a_path);
};

}  // namespace qorv
