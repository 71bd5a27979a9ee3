/*
 * Implements the list operations on a vector of values that is filled on demand. Methods reach the
 * vector through Items(), which calls LoadList() first, so the first use of a list loads it.
 * Operations that add or remove items end with SaveList(), which a subclass implements. The walk
 * at the end steps through the same vector by index, and the iterator templates turn its current
 * value into an object.
 */
#include "engine/content/SerializedItems.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/Errors.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"

namespace qorv {

QORV_DESCRIBE(SerializedItems) {
  type.Implements<ObjectList>();
}

SerializedItems::SerializedItems() : SerializedItems(TypeOf<Value>()) {}
SerializedItems::SerializedItems(const TypeInfo& a_type) : m_listType(&a_type) {}

SceneObject* SerializedItems::GetListOwner() const {
  if (!m_listOwner) return nullptr;
  const Ref<Object> owner = Ref<Object>::Adopt(m_listOwner->Lock());
  return As<SceneObject>(owner.Get());  // the scene keeps the owner alive
}

void SerializedItems::SetListOwner(SceneObject* a_pObject) {
  m_listOwner = a_pObject ? std::make_shared<WeakCell>(a_pObject) : nullptr;
}

void SerializedItems::ResolveListType() {
  if (m_listType == &TypeOf<Value>() && !m_sListType.empty()) m_listType = Types::FindByFullName(m_sListType);
}

std::vector<Value>& SerializedItems::Items() {
  // LoadList() must leave a value in m_objects even for an empty list, because the optional is
  // dereferenced next.
  LoadList();
  return *m_objects;
}

void SerializedItems::CheckIndex(size_t a_index, size_t a_count) const {
  if (a_index >= a_count) throw IndexOutOfRange("No item " + std::to_string(a_index) + " in " + Type().FullName());
}

Value SerializedItems::At(size_t a_index) {
  CheckIndex(a_index, Count());
  return Items()[a_index];
}

void SerializedItems::Set(size_t a_index, const Value& a_value) {
  CheckIndex(a_index, Count());
  Items()[a_index] = a_value;
}

int SerializedItems::Add(const Value& a_value) {
  Insert(Count(), a_value);
  return static_cast<int>(Count()) - 1;
}

Ref<Object> SerializedItems::Add(const TypeInfo& a_pType) {
  const bool isAny = m_listType == &TypeOf<Value>();
  // A list of Value takes any class but Value itself. Otherwise the class must fit the list type
  // without being that type, and a list whose type is null takes nothing.
  if (!m_listType || &a_pType == m_listType || !(isAny || a_pType.Fits(*m_listType))) return nullptr;
  Ref<Object> item = a_pType.Create();
  if (item) Add(Value(item));
  return item;
}

int SerializedItems::AddRange(std::span<const Value> a_values) {
  std::vector<Value>& items = Items();
  items.insert(items.end(), a_values.begin(), a_values.end());
  SaveList();
  return static_cast<int>(Count()) - 1;
}

int SerializedItems::AddRange(SerializedItems& a_values) {
  // ToArray() makes a copy, so a list can be added to itself without inserting from the vector
  // that is growing.
  return AddRange(a_values.ToArray());
}

void SerializedItems::Insert(size_t a_index, const Value& a_value) {
  std::vector<Value>& items = Items();
  // One more than the size is passed so that an index equal to the size appends: with 3 items, 0
  // to 3 are valid.
  CheckIndex(a_index, items.size() + 1);
  items.insert(items.begin() + static_cast<ptrdiff_t>(a_index), a_value);
  SaveList();
}

void SerializedItems::Remove(const Value& a_value) {
  std::vector<Value>& items = Items();
  if (const auto found = std::ranges::find(items, a_value); found != items.end()) items.erase(found);
  SaveList();
}

void SerializedItems::CopyTo(std::vector<Value>& a_array, size_t a_index) {
  const std::vector<Value>& items = Items();
  // Written as a subtraction so that a large a_index can't overflow a sum.
  if (a_index > a_array.size() || items.size() > a_array.size() - a_index) {
    throw IndexOutOfRange("The array is too short for the list.");
  }
  std::ranges::copy(items, a_array.begin() + static_cast<ptrdiff_t>(a_index));
}

void SerializedItems::RemoveAt(size_t a_index) {
  CheckIndex(a_index, Count());
  Items().erase(Items().begin() + static_cast<ptrdiff_t>(a_index));
  SaveList();
}

void SerializedItems::Clear() {
  Items().clear();
  SaveList();
}

int SerializedItems::IndexOf(const Value& a_value) {
  const std::vector<Value>& items = Items();
  const auto found = std::ranges::find(items, a_value);
  return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

SerializedItemsWalk::SerializedItemsWalk(SerializedItems& a_list, int a_start, int a_step, bool a_isReverse)
    : m_items(a_list.AsReadOnly()), m_limit(static_cast<int>(m_items.size())), m_step(a_step), m_isEOL(m_limit == 0) {
  if (a_step < 1) {
    throw std::invalid_argument(a_isReverse ? "Iterator decrementer has to be a positive, non-zero number."
                                            : "Iterator incrementer has to be a positive, non-zero number.");
  }
  if (a_start < 0) throw std::invalid_argument("Iterator start has to be a positive number.");
  // The first Move() adds the step, so the index starts one step before the first item. In
  // reverse, a_start counts from the end: 5 items, start 1 and step 2 give 5 + 2 - 1 - 1 = 5, and
  // the first Move() goes to 3, the last item but one.
  m_index = a_isReverse ? m_limit + a_step - a_start - 1 : a_start - a_step;
  if (a_isReverse) m_step = -a_step;
}

bool SerializedItemsWalk::Move() {
  m_isBOL = false;
  if (m_isEOL) return false;
  m_index += m_step;
  m_isEOL = m_index < 0 || m_index >= m_limit;
  if (!m_isEOL) m_current = m_items.at(static_cast<size_t>(m_index));
  return !m_isEOL;
}

}  // namespace qorv
