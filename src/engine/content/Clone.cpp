/*
 * Duplicates a tree of scene objects so that references within it lead to the duplicates.
 * MakeObject notes each original with its copy in m_copies, and Fill copies fields only when that
 * table covers the whole tree, with Follow choosing the target of a reference. Hooks run last,
 * when the fields of all components and copied records are filled. Clone then renames the finished
 * template and enters it below a parent.
 */
#include "engine/content/Clone.h"

#include <vector>

#include "engine/content/ObjectTable.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/ObjectFields.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// Copies a tree in two steps: creates all objects and components, then copies the fields, innermost components first.
class TreeCopy final : public ObjectFields::Follower {
 public:
  explicit TreeCopy(const SceneObject& a_source) : m_source(a_source), m_copies(Count(a_source)) {}

  Ref<SceneObject> Make() {
    Ref<SceneObject> top = MakeObject(m_source, nullptr);
    for (const auto& [from, to] : m_components) Fill(*from, *to);
    for (const Ref<Object>& object : m_filled) {
      Guarded(object.Get(), "OnAfterDeserialize", [&] { ObjectFields::Of(*object).CallAfterDeserialize(*object); });
    }
    return top;
  }

 private:
  static size_t Count(const SceneObject& a_source) {
    size_t count = 1 + a_source.m_components.size();
    for (const Ref<SceneObject>& child : a_source.m_children) count += Count(*child.Peek());
    return count;
  }

  Ref<SceneObject> MakeObject(const SceneObject& a_source, SceneObject* a_parent) {
    Ref<SceneObject> copy = SceneObject::NewTemplate(a_source.m_name);
    if (a_parent) {
      copy->m_parent = a_parent;
      a_parent->m_children.push_back(copy);
    }
    m_copies.Add(&a_source, copy.Peek());
    copy->m_tag = a_source.m_tag;
    copy->m_layer = a_source.m_layer;
    copy->m_active = a_source.m_active;
    copy->m_localPosition = a_source.m_localPosition;
    copy->m_localRotation = a_source.m_localRotation;
    copy->m_localAngles = a_source.m_localAngles;
    copy->m_hasLocalAngles = a_source.m_hasLocalAngles;
    copy->m_localScale = a_source.m_localScale;

    copy->m_components.reserve(a_source.m_components.size());
    const size_t first = m_made.size();
    for (const Ref<Component>& component : a_source.m_components) {
      // m_made also holds the components of enclosing objects, so the place is counted from first:
      // with first at 3 and 5 entries, the next component has place 2.
      m_made.emplace_back(component.Peek(), MakeComponent(*component.Peek(), *copy.Peek(), m_made.size() - first));
    }
    copy->m_children.reserve(a_source.m_children.size());
    for (const Ref<SceneObject>& child : a_source.m_children) MakeObject(*child.Peek(), copy.Peek());
    // Computed only now because the children append to m_made, which can move its storage. They
    // have removed their own entries again, so everything from first on belongs to this object.
    const auto own = m_made.begin() + static_cast<ptrdiff_t>(first);
    m_components.insert(m_components.end(), own, m_made.end());
    m_made.erase(own, m_made.end());
    return copy;
  }

  Component* MakeComponent(const Component& a_source, SceneObject& a_owner, size_t a_place) {
    // The component may exist already, since some components add others to their object.
    const std::vector<Ref<Component>>& present = a_owner.m_components;
    // If adding X also adds Y and the source has X and Y, place 1 already holds a Y. It is reused,
    // as the copy would otherwise get a second one.
    const bool isThere = a_place < present.size() && &present[a_place].Peek()->Type() == &a_source.Type();
    Component* copy = isThere ? present[a_place].Peek() : a_owner.Add(a_source.Type());
    m_copies.Add(&a_source, copy);
    return copy;
  }

  void Fill(const Object& a_from, Object& a_to) {
    const ObjectFields& fields = ObjectFields::Of(a_from);
    fields.Copy(a_from, a_to, *this);
    if (fields.HasHooks()) m_filled.push_back(&a_to);
  }

  Object* Follow(Object* a_referred) override {
    if (Object* known = m_copies.Find(a_referred)) return known;
    // Engine objects outside the tree, such as assets, stay shared with the source.
    if (a_referred->Type().Is(EngineObject::StaticType())) return a_referred;
    Ref<Object> record = a_referred->Type().Create();
    // A record whose class cannot be created is shared as well.
    if (!record) return a_referred;
    // Entered before Fill, so that records that refer to each other find their copies instead of
    // recursing without end. Two references to one record also lead to one copy.
    m_copies.Add(a_referred, record.Get());
    // Keeps the record alive after this method, which returns only a bare pointer.
    m_records.push_back(record);
    Fill(*a_referred, *record);
    return record.Get();
  }

  using Pairs = std::vector<std::pair<const Component*, Component*>>;

  const SceneObject& m_source;
  ObjectTable<Object> m_copies;  // by original
  Pairs m_components;            // original and copy, innermost first
  Pairs m_made;                  // for objects whose children are still being copied
  std::vector<Ref<Object>> m_records;
  std::vector<Ref<Object>> m_filled;
};

Ref<SceneObject> CopyTree(const SceneObject& a_source) {
  return TreeCopy(a_source).Make();
}

SceneObject* SceneObject::Clone(const SceneObject& a_source, SceneObject* a_parent) {
  Ref<SceneObject> copy = CopyTree(a_source);
  copy->m_name += "(Clone)";
  copy->Enter(a_parent);
  return copy.Get();
}

}  // namespace qorv
