#include "engine/content/TreePath.h"

#include "engine/types/Types.h"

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

static Component* FindComponent(SceneObject& a_root, std::string_view a_path) {
  const size_t cut = a_path.rfind('/');
  const TypeInfo* type = Types::Find(a_path.substr(cut == a_path.npos ? 0 : cut + 1));
  SceneObject* owner = type && cut != a_path.npos ? FindObject(a_root, a_path.substr(0, cut)) : nullptr;
  return owner ? owner->Get(*type) : nullptr;
}

EngineObject* TreePath::Find(SceneObject& a_root, std::string_view a_path, const TypeInfo& a_class) {
  if (!a_path.starts_with('#')) return nullptr;
  a_path.remove_prefix(1);
  if (SceneObject::StaticType().Fits(a_class)) {
    if (SceneObject* object = FindObject(a_root, a_path)) return object;
  }
  Component* component = FindComponent(a_root, a_path);
  return component && component->Type().Fits(a_class) ? component : nullptr;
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
