#include "platform/scene/Transform_Extension.h"

#include "foundation/text/Letters.h"

namespace qorv {

void Transform_Extension::Reset(const Ref<SceneObject>& a_object) {
  if (!a_object) return;
  a_object->SetLocalPosition(Vector3());
  a_object->SetLocalRotation(Quaternion());
  a_object->SetLocalScale(Vector3::One);
}

void Transform_Extension::SetParentWorldPositionStays(const Ref<SceneObject>& a_object,
                                                      const Ref<SceneObject>& a_parent) {
  if (!a_object) return;
  const Vector3 position = a_object->Position();
  const Quaternion rotation = a_object->Rotation();
  float scale = a_object->WorldScale().x;
  a_object->SetParent(a_parent.Get(), Keep::Local);
  a_object->SetPosition(position);
  a_object->SetRotation(rotation);
  const float parentScale = a_parent ? a_parent->WorldScale().x : 1;
  if (parentScale != 0) scale /= parentScale;
  a_object->SetLocalScale({scale, scale, scale});
}

SceneObject* TransformUtils::FindNode(const Ref<SceneObject>& a_object, std::string_view a_name) {
  if (!a_object) return nullptr;
  for (int i = 0; i < a_object->ChildCount(); ++i) {
    SceneObject* child = a_object->Child(i);
    if (EqualsIgnoreCase(child->Name(), a_name)) return child;
    if (SceneObject* found = FindNode(child, a_name)) return found;
  }
  return nullptr;
}

}  // namespace qorv
