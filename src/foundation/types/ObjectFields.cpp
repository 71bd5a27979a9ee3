/*
 * Copies the fields of described objects and redirects the references in them. Of keeps one table
 * per class, whose constructor sorts the described fields into stored places, places that may hold
 * references, computed fields and hooks. Copy first duplicates the stored fields, then lets
 * FollowAll replace the references by what the Follower returns, and handles the computed fields
 * last. CallAfterDeserialize is a separate step that Copy does not take.
 */
#include "foundation/types/ObjectFields.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <unordered_map>

#include "foundation/types/Scratch.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

namespace {

// Tells whether a value of the type can contain a reference at any depth. a_seen ends the
// recursion for types that contain themselves: a type met again gives false, because its first
// visit is still deciding or has found nothing.
bool HoldsReferences(const TypeInfo& a_type, std::vector<const TypeInfo*>& a_seen) {
  if (std::ranges::find(a_seen, &a_type) != a_seen.end()) return false;
  a_seen.push_back(&a_type);
  switch (a_type.Kind()) {
    case TypeKind::Reference:
    case TypeKind::Any:
      return true;
    case TypeKind::List:
    case TypeKind::Optional:
      return HoldsReferences(a_type.Element(), a_seen);
    case TypeKind::Map:
      return HoldsReferences(a_type.Key(), a_seen) || HoldsReferences(a_type.Element(), a_seen);
    case TypeKind::Class:
    case TypeKind::Structure:
      return std::ranges::any_of(a_type.AllFields(),
                                 [&](const FieldInfo* a) { return HoldsReferences(a->Stored(), a_seen); });
    default:
      return false;
  }
}
// Caches the answer for the type asked about. The recursion works with a_seen and does not touch
// s_known, so place stays valid and no half-finished answer is cached.
bool HoldsReferences(const TypeInfo& a_type) {
  static std::unordered_map<const TypeInfo*, bool> s_known;
  const auto [place, isNew] = s_known.try_emplace(&a_type);
  if (isNew) {
    std::vector<const TypeInfo*> seen;
    place->second = HoldsReferences(a_type, seen);
  }
  return place->second;
}

void FollowIn(const TypeInfo& a_type, void* a_address, ObjectFields::Follower& a_follower);

// Values are changed in place, but a key is not, since its position in the map may depend on it.
// If keys can hold references, each entry is stored under its followed key in a new map, which
// replaces the old content after the walk.
void FollowInMap(const TypeInfo& a_type, void* a_address, ObjectFields::Follower& a_follower) {
  struct Context {
    const TypeInfo& type;
    ObjectFields::Follower& follower;
    void* renewed;  // a new map for changed keys; null if the keys hold no references
  };
  auto visit = [](void* a_context, const void* a_key, const void* a_value) {
    auto& [type, follower, renewed] = *static_cast<Context*>(a_context);
    void* value = const_cast<void*>(a_value);
    FollowIn(type.Element(), value, follower);
    if (!renewed) return;
    Scratch key(type.Key());
    type.Key().Values().assign(key.Get(), a_key);
    FollowIn(type.Key(), key.Get(), follower);
    Value(type.Element(), value).StoreTo(type.Element(), type.Map().at(renewed, key.Get()));
  };
  if (!HoldsReferences(a_type.Key())) {
    Context context{a_type, a_follower, nullptr};
    a_type.Map().each(a_address, &context, visit);
  } else {
    Scratch renewed(a_type);
    Context context{a_type, a_follower, renewed.Get()};
    a_type.Map().each(a_address, &context, visit);
    a_type.Values().assign(a_address, renewed.Get());
  }
}

void FollowIn(const TypeInfo& a_type, void* a_address, ObjectFields::Follower& a_follower) {
  switch (a_type.Kind()) {
    case TypeKind::Reference: {
      Object* before = a_type.Reference().get(a_address);
      if (!before) return;
      Object* after = a_follower.Follow(before);
      if (after != before) a_type.Reference().set(a_address, after);
      return;
    }
    case TypeKind::Any: {
      Value& value = *static_cast<Value*>(a_address);
      if (value.IsObject()) {
        Object* object = value.GetObject();
        // A null object becomes an empty value and does not reach the follower.
        value = object ? Value(a_follower.Follow(object)) : Value();
      } else if (!value.IsNone()) {
        FollowIn(value.Type(), value.Data(), a_follower);
      }
      return;
    }
    case TypeKind::List:
      if (!HoldsReferences(a_type.Element())) return;
      for (size_t i = 0; i < a_type.List().count(a_address); ++i) {
        FollowIn(a_type.Element(), a_type.List().at(a_address, i), a_follower);
      }
      return;
    case TypeKind::Map:
      return FollowInMap(a_type, a_address, a_follower);
    case TypeKind::Optional:
      if (void* content = a_type.Optional().get(a_address)) FollowIn(a_type.Element(), content, a_follower);
      return;
    case TypeKind::Class:
    case TypeKind::Structure:
      for (const FieldInfo* field : a_type.AllFields()) {
        void* place = field->Address(a_address);
        if (place && HoldsReferences(field->Stored())) FollowIn(field->Stored(), place, a_follower);
      }
      return;
    default:
      return;
  }
}

// The offsets count bytes from the start of the described class, so the object has to be of the
// class whose table is used.
template <class T>
T* At(Object& a_object, ptrdiff_t a_offset) {
  return reinterpret_cast<T*>(reinterpret_cast<std::byte*>(&a_object) + a_offset);
}

}  // namespace

const ObjectFields& ObjectFields::Of(const TypeInfo& a_class) {
  // Entries are not removed, and each table has its own allocation, so a returned reference stays
  // valid while the map grows.
  static std::unordered_map<const TypeInfo*, std::unique_ptr<ObjectFields>> s_all;
  std::unique_ptr<ObjectFields>& fields = s_all[&a_class];
  if (!fields) fields.reset(new ObjectFields(a_class));
  return *fields;
}

ObjectFields::ObjectFields(const TypeInfo& a_class) {
  AddAll(a_class, 0);
  // Adjacent trivially copyable fields are merged, to be copied with a single memcpy.
  std::vector<Stored> merged;
  for (const Stored& stored : m_stored) {
    // Fields join if neither has an assign function and the second starts where the first ends.
    // Four bytes at offset 8 and four at 12 become eight at 8; a field at 20 then starts a new
    // entry, since 8 + 8 is not 20.
    const bool joins = !merged.empty() && !merged.back().assign && !stored.assign &&
                       merged.back().offset + static_cast<ptrdiff_t>(merged.back().size) == stored.offset;
    if (joins) {
      merged.back().size += stored.size;
    } else {
      merged.push_back(stored);
    }
  }
  m_stored = std::move(merged);
}

void ObjectFields::AddAll(const TypeInfo& a_class, ptrdiff_t a_offset) {
  for (const FieldInfo* field : a_class.AllFields()) {
    // s_start stands in for an object, so the distance from it to the field's address is the
    // offset. A field at 16 in a member object at 40 gets 56.
    static std::byte s_start;
    const void* place = field->Address(&s_start);
    if (!place) {
      if (!field->IsReadOnly()) m_computed.push_back({a_offset, field});
      continue;
    }
    const TypeInfo& type = field->Stored();
    const ptrdiff_t offset = a_offset + (static_cast<const std::byte*>(place) - &s_start);
    if (type.IsClass()) {  // a member object is copied field by field, like its owner
      AddAll(type, offset);
      continue;
    }
    m_stored.push_back({offset, type.Values().size, type.Values().assign});
    if (HoldsReferences(type)) m_references.push_back({offset, &type});
  }
  // Comes after the loop, so the hooks of member objects are listed, and later called, before the
  // one of their owner.
  if (const MethodInfo* method = a_class.FindMethod("OnAfterDeserialize")) m_hooks.push_back({a_offset, method});
}

void ObjectFields::CallAfterDeserialize(Object& a_object) const {
  for (const Hook& hook : m_hooks) hook.method->Call(At<Object>(a_object, hook.offset));
}

void ObjectFields::Copy(const Object& a_from, Object& a_to, Follower& a_follower) const {
  Object& from = const_cast<Object&>(a_from);
  for (const Stored& stored : m_stored) {
    void* to = At<void>(a_to, stored.offset);
    if (stored.assign) {
      stored.assign(to, At<void>(from, stored.offset));
    } else {
      std::memcpy(to, At<void>(from, stored.offset), stored.size);
    }
  }
  // Until this call the references in a_to still lead to the objects that a_from uses. The
  // computed fields follow it, so their setters run on an object whose stored references are
  // already replaced.
  FollowAll(a_to, a_follower);
  for (const Computed& computed : m_computed) {
    Value value = computed.field->Get(At<void>(from, computed.offset));
    // Treating the result as an Any value lets one call handle an object as well as a list or
    // structure that contains references.
    FollowIn(TypeOf<Value>(), &value, a_follower);
    computed.field->Set(At<void>(a_to, computed.offset), value);
  }
}

void ObjectFields::FollowAll(Object& a_object, Follower& a_follower) const {
  for (const Reference& reference : m_references) {
    FollowIn(*reference.type, At<void>(a_object, reference.offset), a_follower);
  }
}

}  // namespace qorv
