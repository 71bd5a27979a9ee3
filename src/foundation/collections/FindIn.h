#pragma once

namespace qorv {

// The object that a dictionary keeps under a key, or none.
template <class Dictionary, class Key>
auto* FindIn(const Dictionary& a_dictionary, const Key& a_key) {
  const auto found = a_dictionary.find(a_key);
  return found == a_dictionary.end() ? nullptr : found->second.Get();
}

}  // namespace qorv
