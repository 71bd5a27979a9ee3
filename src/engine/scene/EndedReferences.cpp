/*
 * Clears references to destroyed objects inside one object, guided by its type description. Drop
 * descends through fields, lists, maps and optionals, and visits only the fields that
 * ReferringFields has selected for the type. MayRefer and ReferringFields call each other to make
 * that selection, which is cached per type. A referenced object is tested but not entered, so
 * objects that refer to each other cause no endless recursion.
 */
#include "engine/scene/EndedReferences.h"

#include <unordered_map>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace qorv {

namespace {

// The fields of a class or structure that may refer to something, looked up once.
const std::vector<const FieldInfo*>& ReferringFields(const TypeInfo& a_type);

bool MayRefer(const TypeInfo& a_type) {
  switch (a_type.Kind()) {
    case TypeKind::Reference:
    case TypeKind::Any: return true;
    case TypeKind::List:
    case TypeKind::Map:
    case TypeKind::Optional: return MayRefer(a_type.Element());
    case TypeKind::Structure:
    case TypeKind::Class: return !ReferringFields(a_type).empty();
    default: return false;
  }
}

const std::vector<const FieldInfo*>& ReferringFields(const TypeInfo& a_type) {
  // Never freed, so it can still be used while static objects are destroyed at exit. Adding types
  // leaves references to earlier entries valid.
  static std::unordered_map<const TypeInfo*, std::vector<const FieldInfo*>>& s_known =
      *new std::unordered_map<const TypeInfo*, std::vector<const FieldInfo*>>;
  auto [known, isNew] = s_known.try_emplace(&a_type);
  std::vector<const FieldInfo*>& fields = known->second;
  if (!isNew) return fields;
  // A record that holds a list of its own kind counts as referring while it is looked at.
  fields = a_type.AllFields();
  std::vector<const FieldInfo*> referring;
  for (const FieldInfo* field : a_type.AllFields()) {
    // For a structure with a number and a list of its own kind, the list's test finds the
    // provisional entry and answers true. The list is kept and the number is left out.
    if (!field->IsComputed() && MayRefer(field->Stored())) referring.push_back(field);
  }
  return s_known[&a_type] = std::move(referring);
}

void Drop(const TypeInfo& a_type, void* a_value) {
  switch (a_type.Kind()) {
    case TypeKind::Reference:
      if (Object* object = a_type.Reference().get(a_value); object && object->Destroyed()) {
        // Inside a list, the entry becomes null but stays in place, so the count and the other
        // positions remain correct during the loop.
        a_type.Reference().set(a_value, nullptr);
      }
      return;
    case TypeKind::Any:
      if (Value& value = *static_cast<Value*>(a_value); value.IsObject() && value.IsNone()) value = Value();
      return;
    case TypeKind::List: {
      if (!MayRefer(a_type.Element())) return;
      const size_t count = a_type.List().count(a_value);
      for (size_t i = 0; i < count; ++i) Drop(a_type.Element(), a_type.List().at(a_value, i));
      return;
    }
    case TypeKind::Map:
      // The lambda captures nothing, so the element type reaches it through the context pointer.
      a_type.Map().each(a_value, const_cast<TypeInfo*>(&a_type.Element()),
                        [](void* a_element, const void*, const void* a_held) {
                          Drop(*static_cast<const TypeInfo*>(a_element), const_cast<void*>(a_held));
                        });
      return;
    case TypeKind::Optional:
      if (void* held = a_type.Optional().get(a_value)) Drop(a_type.Element(), held);
      return;
    case TypeKind::Structure:
    case TypeKind::Class:
      for (const FieldInfo* field : ReferringFields(a_type)) Drop(field->Stored(), field->Address(a_value));
      return;
    default: return;
  }
}

}  // namespace

void DropEndedReferences(Object& a_object) { Drop(a_object.Type(), &a_object); }

}  // namespace qorv
