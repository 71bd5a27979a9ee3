/*
 * Classifies stored types for reading and writing, and turns lists into items and back. The
 * constructor unwraps references and some optionals first, so Form, IsList and Item all judge the
 * contained type. ItemsOf and ListMaker handle both objects that implement ObjectList and plain
 * lists, which are reached through the operations of their TypeInfo.
 */
#include "serialization/formats/PropertyType.h"

#include "engine/scene/EngineObject.h"
#include "foundation/types/ObjectList.h"
#include "foundation/types/Scratch.h"
#include "serialization/formats/PropertyText.h"
#include "serialization/formats/SerializerError.h"

namespace qorv {
namespace {

// An optional value with a text form keeps its type, so that an invalid text makes it empty instead of throwing.
const TypeInfo& Inner(const TypeInfo& a_stored) {
  const bool isAround =
      a_stored.Kind() == TypeKind::Reference || (a_stored.Kind() == TypeKind::Optional && !CanCastToString(a_stored));
  return isAround ? a_stored.Element() : a_stored;
}

}  // namespace

PropertyType::PropertyType(const TypeInfo& a_stored, bool a_byName) : type(&Inner(a_stored)), byName(a_byName) {}

PropertyForm PropertyType::Form() const {
  switch (type->Kind()) {
    case TypeKind::List:
      // A list type without an append operation has a fixed number of slots.
      return type->List().append ? PropertyForm::Class : PropertyForm::Array;
    case TypeKind::Class:
      if (!type->Is(EngineObject::StaticType())) return PropertyForm::Class;
      return byName ? PropertyForm::Transform : PropertyForm::Asset;
    case TypeKind::Any:
      return PropertyForm::Class;
    case TypeKind::Structure:
      return CanCastToString(*type) ? PropertyForm::Text : PropertyForm::Class;
    default:
      return CanCastToString(*type) ? PropertyForm::Text : PropertyForm::Unsupported;
  }
}

bool PropertyType::IsList() const {
  return type->Kind() == TypeKind::List || (type->IsClass() && type->Implements(ObjectList::StaticType()));
}

PropertyType PropertyType::Item() const {
  // An ObjectList class has no element type to ask for here, so its items are typed as Value.
  return {type->Kind() == TypeKind::List ? type->Element() : TypeOf<Value>(), byName};
}

bool IsList(const Value& a_value) {
  return a_value.Type().Kind() == TypeKind::List || a_value.GetObject<ObjectList>();
}

std::vector<Value> ItemsOf(const Value& a_list) {
  std::vector<Value> items;
  if (auto* list = a_list.GetObject<ObjectList>()) {
    for (size_t i = 0; i < list->Count(); ++i) items.push_back(list->At(i));
    return items;
  }
  // From here on the value must be a list, since List() and Element() are read from its type.
  // Callers can check this with IsList first.
  const TypeInfo& type = a_list.Type();
  const size_t count = type.List().count(a_list.Data());
  for (size_t i = 0; i < count; ++i) {
    items.emplace_back(type.Element(), type.List().at(const_cast<void*>(a_list.Data()), i));
  }
  return items;
}

Value MakeEmpty(const TypeInfo& a_type) {
  Scratch scratch(a_type);
  return {a_type, scratch.Get()};
}

ListMaker::ListMaker(const TypeInfo& a_type, Object* a_place)
    : m_list(a_place            ? Value(a_place)
             : a_type.IsClass() ? Value(a_type.Create())
                                : MakeEmpty(a_type)) {
  // Create() can yield no object for a class. Stopping here means that Add can rely on a list
  // being present.
  if (m_list.IsNone()) throw SerializerError("No default constructor: " + a_type.FullName());
}

void ListMaker::Add(const Value& a_item) {
  if (auto* list = m_list.GetObject<ObjectList>()) {
    list->Add(a_item);
    return;
  }
  const TypeInfo& type = m_list.Type();
  const ListOperations& list = type.List();
  // An appendable list gets a new slot. A fixed one is filled from the front, with m_count as the
  // next index: with 3 slots, the fourth Add finds 3 < 3 false, gets no place and throws.
  void* place = list.append                           ? list.append(m_list.Data())
                : m_count < list.count(m_list.Data()) ? list.at(m_list.Data(), m_count++)
                                                      : nullptr;
  if (!place) throw SerializerError("Too many items for " + type.FullName());
  // An empty item still uses up its slot, which keeps its initial content, so later items stay at
  // their positions.
  if (!a_item.IsNone() && !a_item.StoreTo(type.Element(), place)) {
    throw SerializerError("An item of " + type.FullName() + " is a " + a_item.Type().FullName());
  }
}

}  // namespace qorv
