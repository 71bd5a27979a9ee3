// Functions that check which parameters and states an animator has. A null animator has none.
#pragma once

#include "engine/animation/Animator.h"

namespace qorv {

struct AnimExtensions {
  // Returns false if the animator is not ready yet.
  static bool HasParameter(const Animator* a_animator, NameHash a_name);
  // Also works before the animator is ready.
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
