#include "client/effects/AnimExtensions.h"

#include <algorithm>

namespace qorv {

bool AnimExtensions::HasParameter(const Animator* a_animator, NameHash a_name) {
  return a_animator && a_animator->Ready() &&
         std::ranges::any_of(a_animator->Parameters(), [&](const auto& a) { return a.hash == a_name.value; });
}

bool AnimExtensions::HasParameterOfType(const Animator* a_animator, NameHash a_name, ParameterKind a_type) {
  return a_animator && std::ranges::any_of(a_animator->Parameters(),
                                           [&](const auto& a) { return a.hash == a_name.value && a.kind == a_type; });
}

}  // namespace qorv
