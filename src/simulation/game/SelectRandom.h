// Selects one of several weighted options with one draw from RandomManager. Options with weight 0 are never selected.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class RandomManager;

template <class T>
struct RandomPair {
  T Option{};
  int32_t Weight = 1;
};

template <class T = void>
class SelectRandom;

// Selects an index from a list of weights.
template <>
class SelectRandom<void> {
 public:
  // Returns -1 if there is nothing to select. Always draws once.
  static int32_t SelectRandomIndex(RandomManager& a_rnd, std::span<const int32_t> a_weights);
};

template <class T>
class SelectRandom {
 public:
  virtual ~SelectRandom() = default;
  virtual void Initialize() {}
  virtual void OnPostLoad() {}

  void AddOption(T a_option, int32_t a_weight) { Options.push_back({std::move(a_option), a_weight}); }
  void RemoveOption(const T& a_option) {
    std::erase_if(Options, [&](const RandomPair<T>& a_pair) { return a_pair.Option == a_option; });
  }

  // Returns T() if there is nothing to select.
  T Select(RandomManager& a_rnd) const {
    std::vector<int32_t> weights;
    weights.reserve(Options.size());
    for (const RandomPair<T>& pair : Options) weights.push_back(pair.Weight);
    int32_t index;
    return Select(a_rnd, weights, index);
  }
  // Selects with other weights, one for each option. Sets a_idx to the selected index, or to -1.
  T Select(RandomManager& a_rnd, std::span<const int32_t> a_alteredWeights, int32_t& a_idx) const {
    a_idx = SelectRandom<>::SelectRandomIndex(a_rnd, a_alteredWeights.first(Options.size()));
    return a_idx < 0 ? T() : Options[static_cast<size_t>(a_idx)].Option;
  }

  std::vector<RandomPair<T>> Options;
};

using SelectRandomString = SelectRandom<std::string>;

}  // namespace qorv
