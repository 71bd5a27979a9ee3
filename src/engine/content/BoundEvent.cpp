/*
 * Runs a bound call under Guarded, preferring its own argument, then that of the event, and
 * finally calling without one if that is not accepted.
 */
#include "engine/content/BoundEvent.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(BoundCall) {
  type.Namespace("Engine");
  QORV_FIELDS(on, call, with, enabled);
}

void BoundCall::Run(const Value& a_given) const {
  if (!enabled || !on) return;
  Guarded(on.Get(), call.c_str(), [&] {
    if (!with.IsNone()) {
      on->Call(call, with);
    } else if (a_given.IsNone() || !on->Call(call, a_given)) {
      on->Call(call);
    }
  });
}

}  // namespace qorv
