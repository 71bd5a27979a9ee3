/*
 * Resolves the paths used in content files and builds such paths for error messages. Find strips
 * the '#', looks for an object if the class allows one, and failing that for a component named
 * after the last slash. FindField cuts a field path at the dot behind the object or component,
 * passes the front to Find, and follows the rest member by member. Of goes the other way, from an
 * object up to the root.
 */
#include "engine/content/TreePath.h"

#include "foundation/types/TypeInfo.h"

namespace qorv {

static SceneObject* FindObject(SceneObject& a_root, std::string_view a_path) {
  SceneObject* object = &a_root;
  while (object && !a_path.empty()) {
    const size_t end = std::min(a_path.find('/'), a_path.size());
    object = object->FindChild(a_path.substr(0, end));
    a_path.remove_prefix(std::min(end + 1, a_path.size()));
  }
  return object;
}

// A base class's name matches too, so a path can name a component by what it derives from.
static bool IsCalled(const TypeInfo& a_class, std::string_view a_name) {
  const TypeInfo* type = &a_class;
  while (type && type->Name() != a_name && type->FullName() != a_name) type = type->Base();
  return type != nullptr;
}

static Component* FindComponent(SceneObject& a_root, std::string_view a_path, const TypeInfo& a_class) {
  const size_t cut = a_path.rfind('/');
  // A component needs a slash before its name: "/Picture" leaves an empty owner path, which is the
  // root.
  SceneObject* owner = cut == a_path.npos ? nullptr : FindObject(a_root, a_path.substr(0, cut));
  if (!owner) return nullptr;
  const std::string_view name = a_path.substr(cut + 1);
  for (const Ref<Component>& component : owner->Components()) {
    if (IsCalled(component->Type(), name) && component->Type().Fits(a_class)) return component.Get();
  }
  return nullptr;
}

EngineObject* TreePath::Find(SceneObject& a_root, std::string_view a_path, const TypeInfo& a_class) {
  if (!a_path.starts_with('#')) return nullptr;
  a_path.remove_prefix(1);
  if (SceneObject::StaticType().Fits(a_class)) {
    if (SceneObject* object = FindObject(a_root, a_path)) return object;
  }
  return FindComponent(a_root, a_path, a_class);
}

std::string TreePath::Of(const SceneObject& a_object) {
  const SceneObject* parent = a_object.Parent();
  if (!parent) return "#";
  std::string path = Of(*parent);
  if (path != "#") path += '/';
  path += a_object.Name();
  int ofThatName = 0;
  for (int i = 0; i < parent->ChildCount(); ++i) ofThatName += parent->Child(i)->Name() == a_object.Name();
  // Children Title, Row, Row give "Row[1]" and "Row[2]": the number counts all children, not just
  // those with this name.
  if (a_object.Name().empty() || ofThatName > 1) path += "[" + std::to_string(a_object.Order()) + "]";
  return path;
}

SceneObject* TreePath::FindNamed(SceneObject& a_root, std::string_view a_name) {
  if (a_root.Name() == a_name) return &a_root;
  for (int i = 0; i < a_root.ChildCount(); ++i) {
    if (SceneObject* found = FindNamed(*a_root.Child(i), a_name)) return found;
  }
  return nullptr;
}

TreePath::Field TreePath::FindField(SceneObject& a_root, std::string_view a_path) {
  const size_t slash = a_path.rfind('/');
  // Searching from the last slash skips dots in object names before it. "#Icon/Picture.color.a" is
  // cut after Picture, with the steps color and a.
  size_t dot = a_path.find('.', slash == a_path.npos ? 0 : slash);
  if (dot == a_path.npos) return {};
  Field found{Find(a_root, a_path.substr(0, dot), EngineObject::StaticType()), {}};
  if (!found.object) return {};
  const TypeInfo* type = &found.object->Type();
  while (dot < a_path.size()) {
    const size_t end = std::min(a_path.find('.', dot + 1), a_path.size());
    const FieldInfo* field = type->FindField(a_path.substr(dot + 1, end - dot - 1));
    if (!field) return {};
    found.steps.push_back(field);
    type = &field->Stored();
    dot = end;
  }
  return found;
}

}  // namespace qorv
