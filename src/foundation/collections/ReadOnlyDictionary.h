// A read-only view of a dictionary. It shows every later change of the dictionary, which must outlive it.
#pragma once

#include <algorithm>
#include <map>
#include <ranges>
#include <span>
#include <type_traits>
#include <utility>

#include "foundation/Errors.h"
#include "foundation/collections/PointerTo.h"

namespace qorv {

template <class TKey, class TValue, class TDictionary = std::map<TKey, TValue>>
class ReadOnlyDictionary {
 public:
  using Pair = typename TDictionary::value_type;

  ReadOnlyDictionary() : m_dictionary(&Empty()) {}
  explicit ReadOnlyDictionary(const TDictionary& a_dictionary) : m_dictionary(&a_dictionary) {}
  explicit ReadOnlyDictionary(TDictionary&&) = delete;

  bool ContainsKey(const TKey& a_key) const { return m_dictionary->contains(a_key); }
  bool TryGetValue(const TKey& a_key, TValue& a_value) const {
    const auto found = m_dictionary->find(a_key);
    a_value = found != m_dictionary->end() ? found->second : TValue();
    return found != m_dictionary->end();
  }
  // Throws std::out_of_range for a missing key.
  const TValue& operator[](const TKey& a_key) const { return m_dictionary->at(a_key); }
  bool Contains(const Pair& a_item) const {
    const auto found = m_dictionary->find(a_item.first);
    return found != m_dictionary->end() && found->second == a_item.second;
  }
  auto Keys() const { return std::views::keys(*m_dictionary); }
  auto Values() const { return std::views::values(*m_dictionary); }
  int Count() const { return static_cast<int>(m_dictionary->size()); }
  bool IsReadOnly() const { return true; }

  // Iterates over the pairs in the order of the dictionary.
  auto begin() const { return m_dictionary->begin(); }
  auto end() const { return m_dictionary->end(); }

  void CopyTo(std::span<std::pair<TKey, TValue>> a_array, size_t a_arrayIndex) const {
    if (a_arrayIndex + m_dictionary->size() > a_array.size()) throw IndexOutOfRange("The array is too small.");
    std::copy(begin(), end(), a_array.begin() + a_arrayIndex);
  }

  // All functions that would change the dictionary throw NotSupported.
  void Add(const TKey&, const TValue&) { throw ReadOnlyException(); }
  void Add(const Pair&) { throw ReadOnlyException(); }
  void Set(const TKey&, const TValue&) { throw ReadOnlyException(); }
  bool Remove(const TKey&) { throw ReadOnlyException(); }
  bool Remove(const Pair&) { throw ReadOnlyException(); }
  void Clear() { throw ReadOnlyException(); }
  static NotSupported ReadOnlyException() { return NotSupported("This dictionary is read-only"); }

 private:
  static const TDictionary& Empty() {
    static const TDictionary empty;
    return empty;
  }

  const TDictionary* m_dictionary;
};

class Dictionary_Extension {
 public:
  // Takes a dictionary or a pointer to one. Returns an empty view for null.
  template <class T>
  static auto AsReadOnly(T&& a_dictionary) {
    static_assert(std::is_lvalue_reference_v<T> || std::is_pointer_v<T>, "the dictionary must outlive the view");
    const auto* dictionary = PointerTo(a_dictionary);
    using TDictionary = std::remove_cvref_t<decltype(*dictionary)>;
    using View = ReadOnlyDictionary<typename TDictionary::key_type, typename TDictionary::mapped_type, TDictionary>;
    return dictionary ? View(*dictionary) : View();
  }
};

}  // namespace qorv
