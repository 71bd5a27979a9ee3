#pragma once

namespace qorv {

// Returns the object that a dictionary of references holds for a key, or null.
template <class Dictionary, class Key>
auto* FindIn(const Dictionary& a_dictionary, const Key& a_key) {
  const auto found = a_dictionary.find(a_key);
  return found == a_dictionary.end() ? nullptr : found->second.Get();
}

}  // namespace qorv
