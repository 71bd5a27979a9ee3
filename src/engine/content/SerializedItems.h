// Base class of SerializedList and SerializedListBridge: authored lists whose items may be of different classes.
// Content files write them as ordinary lists (ContentReader.h). Content that stores a list as text keeps that text, and
// the items are created when the list is first used. In the game, changes affect only the items. In a content editor,
// all changes except those by Set are also written back into the text.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "foundation/types/ObjectList.h"
#include "foundation/types/Value.h"

namespace qorv {

class SceneObject;

class SerializedItems : public Object, public ObjectList {
  QORV_TYPE(SerializedItems, Object)
 public:
  template <class T>
  class Iterator;
  template <class T>
  class ReverseIterator;

  // The common base class of the items: TypeOf<Value>() for any type, null if the stored class no longer exists.
  const TypeInfo* GetListType() const { return m_listType; }
  void SetListType(const TypeInfo* a_type) { m_listType = a_type; }
  // Components in the list are created on the owner.
  SceneObject* GetListOwner() const;
  void SetListOwner(SceneObject* a_pObject);

  virtual void LoadList() = 0;  // loads the items once; later calls do nothing
  virtual void SaveList() = 0;  // does nothing in the game

  size_t Count() override { return Items().size(); }
  Value At(size_t a_index) override;
  void Set(size_t a_index, const Value& a_value);
  int Add(const Value& a_value) override;
  // Creates an item of the given class and adds it. Returns null unless the class is derived from GetListType().
  Ref<Object> Add(const TypeInfo& a_pType);
  int AddRange(std::span<const Value> a_values);  // returns the index of the last item
  int AddRange(SerializedItems& a_values);
  void Insert(size_t a_index, const Value& a_value);
  void Remove(const Value& a_value);
  void RemoveAt(size_t a_index);
  void Clear();
  bool Contains(const Value& a_value) { return IndexOf(a_value) >= 0; }
  int IndexOf(const Value& a_value);
  std::vector<Value> ToArray() { return Items(); }
  void CopyTo(std::vector<Value>& a_array, size_t a_index);  // throws if the array is too short
  bool IsFixedSize() const { return false; }
  bool IsReadOnly() const { return false; }
  bool IsSynchronized() const { return false; }
  SerializedItems& SyncRoot() { return *this; }

  const std::vector<Value>& AsReadOnly() { return Items(); }
  // Throws if an item is not a T.
  template <class T>
  std::vector<Ref<T>> AsReadOnly();
  auto begin() { return Items().cbegin(); }
  auto end() { return Items().cend(); }

  template <class T>
  Iterator<T> GetIterator() {
    return {*this, 0, 1};
  }
  template <class T>
  ReverseIterator<T> GetReverseIterator() {
    return {*this, 0, 1};
  }

 protected:
  SerializedItems();
  explicit SerializedItems(const TypeInfo& a_type);

  std::vector<Value>& Items();
  // Sets the type from its stored name, unless the code has set it.
  void ResolveListType();

  std::string m_sListType;  // full name of the item class
  const TypeInfo* m_listType;
  std::optional<std::vector<Value>> m_objects;  // empty until the list is loaded

 private:
  void CheckIndex(size_t a_index, size_t a_count) const;

  std::shared_ptr<WeakCell> m_listOwner;
};

// Common base of both iterators. The number of items is fixed when the iteration starts.
class SerializedItemsWalk {
 public:
  bool IsBOL() const { return m_isBOL; }
  bool IsEOL() const { return m_isEOL; }
  int Index() const { return m_index; }

 protected:
  SerializedItemsWalk(SerializedItems& a_list, int a_start, int a_step, bool a_isReverse);
  bool Move();

  Value m_current;

 private:
  const std::vector<Value>& m_items;
  int m_limit;
  int m_step;
  int m_index;
  bool m_isBOL = true;
  bool m_isEOL;
};

// Returns each item as a T, or null if it is of another class:
//
//   for (auto it = list.GetIterator<Requirement>(); it.MoveNextNotNull();) it.Item()->...
template <class T>
class SerializedItems::Iterator : public SerializedItemsWalk {
 public:
  Iterator(SerializedItems& a_list, int a_start, int a_step) : Iterator(a_list, a_start, a_step, false) {}

  T* Item() const { return m_item; }
  bool MoveNext() {
    if (!Move()) return false;
    m_item = m_current.GetObject<T>();
    return true;
  }
  bool MoveNextNotNull() {
    while (MoveNext()) {
      if (m_item) return true;
    }
    return false;
  }

 protected:
  Iterator(SerializedItems& a_list, int a_start, int a_step, bool a_isReverse)
      : SerializedItemsWalk(a_list, a_start, a_step, a_isReverse) {}

 private:
  T* m_item = nullptr;
};

template <class T>
class SerializedItems::ReverseIterator : public Iterator<T> {
 public:
  ReverseIterator(SerializedItems& a_list, int a_start, int a_step) : Iterator<T>(a_list, a_start, a_step, true) {}
};

template <class T>
std::vector<Ref<T>> SerializedItems::AsReadOnly() {
  std::vector<Ref<T>> items;
  for (const Value& item : Items()) items.push_back(item.To<Ref<T>>());
  return items;
}

}  // namespace qorv
