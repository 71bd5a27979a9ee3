#include "engine/content/Clone.h"

#include <unordered_map>

#include "foundation/logging/Guarded.h"
#include "foundation/types/ObjectFields.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// First all objects and components are made, then the fields are filled, innermost first.
class TreeCopy final : public ObjectFields::Follower {
 public:
  Ref<SceneObject> Make(const SceneObject& a_source) {
    Ref<SceneObject> top = MakeObject(a_source, nullptr);
    for (const auto& [from, to] : m_components) Fill(*from, *to);
    for (const Ref<Object>& object : m_toTell) {
      Guarded(object.Get(), "OnAfterDeserialize", [&] { ObjectFields::Of(*object).TellFilled(*object); });
    }
    return top;
  }

 private:
  Ref<SceneObject> MakeObject(const SceneObject& a_source, SceneObject* a_parent) {
    Ref<SceneObject> copy = SceneObject::NewTemplate(a_source.m_name);
    if (a_parent) {
      copy->m_parent = a_parent;
      a_parent->m_children.push_back(copy);
    }
    m_copies[&a_source] = copy.Get();
    copy->m_tag = a_source.m_tag;
    copy->m_layer = a_source.m_layer;
    copy->m_active = a_source.m_active;
    copy->m_localPosition = a_source.m_localPosition;
    copy->m_localRotation = a_source.m_localRotation;
    copy->m_localAngles = a_source.m_localAngles;
    copy->m_hasLocalAngles = a_source.m_hasLocalAngles;
    copy->m_localScale = a_source.m_localScale;

    copy->m_components.reserve(a_source.m_components.size());
    std::vector<Component*> components;
    for (const Ref<Component>& component : a_source.m_components) {
      components.push_back(MakeComponent(*component, *copy, components.size()));
    }
    copy->m_children.reserve(a_source.m_children.size());
    for (const Ref<SceneObject>& child : a_source.m_children) MakeObject(*child.Peek(), copy.Get());
    for (size_t i = 0; i < components.size(); ++i)
      m_components.emplace_back(a_source.m_components[i].Peek(), components[i]);
    return copy;
  }

  Component* MakeComponent(const Component& a_source, SceneObject& a_owner, size_t a_place) {
    // Some components bring others with them.
    const std::vector<Ref<Component>>& present = a_owner.m_components;
    const bool isThere = a_place < present.size() && &present[a_place]->Type() == &a_source.Type();
    Component* copy = isThere ? present[a_place].Peek() : a_owner.Add(a_source.Type());
    m_copies[&a_source] = copy;
    return copy;
  }

  void Fill(const Object& a_from, Object& a_to) {
    const ObjectFields& fields = ObjectFields::Of(a_from);
    fields.Copy(a_from, a_to, *this);
    if (fields.IsTold()) m_toTell.push_back(&a_to);
  }

  Object* Follow(Object* a_referred) override {
    const auto known = m_copies.find(a_referred);
    if (known != m_copies.end()) return known->second;
    if (a_referred->Type().Is(EngineObject::StaticType())) return a_referred;
    Ref<Object> record = a_referred->Type().Create();
    if (!record) return a_referred;
    m_copies[a_referred] = record.Get();
    m_records.push_back(record);
    Fill(*a_referred, *record);
    return record.Get();
  }

  std::unordered_map<const Object*, Object*> m_copies;
  std::vector<std::pair<const Component*, Component*>> m_components;
  std::vector<Ref<Object>> m_records;
  std::vector<Ref<Object>> m_toTell;
};

Ref<SceneObject> CopyTree(const SceneObject& a_source) {
  return TreeCopy().Make(a_source);
}

SceneObject* SceneObject::Clone(const SceneObject& a_source, SceneObject* a_parent) {
  Ref<SceneObject> copy = CopyTree(a_source);
  copy->m_name += "(Clone)";
  copy->Enter(a_parent);
  return copy.Get();
}

}  // namespace qorv
