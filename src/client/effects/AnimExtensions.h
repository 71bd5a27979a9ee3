// Questions about what an animator has.
#pragma once

#include "engine/animation/Animator.h"

namespace qorv {

struct AnimExtensions {
  // False before the animator is ready.
  static bool HasParameter(const Animator* a_animator, NameHash a_name);
  // Whether or not it is ready.
  static bool HasParameterOfType(const Animator* a_animator, NameHash a_name, ParameterKind a_type);
};

struct AnimatorStateinfo_Extensions {
  static bool MatchName(const AnimatorState& a_state, NameHash a_name) { return a_state.Is(a_name); }
};

struct AnimatorState_Extensions {
  static bool IsStateDefined(const Animator* a_animator, int32_t a_layer, NameHash a_state) {
    return a_animator && a_layer == 0 && a_animator->HasState(a_state);
  }
};

}  // namespace qorv
