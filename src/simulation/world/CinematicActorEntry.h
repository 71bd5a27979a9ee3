// Somebody who may appear in the cinematics of a point of interest.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/types/TypeOf.h"

namespace qorv {

struct CinematicActorEntry {
  QORV_STRUCT(CinematicActorEntry)
  int32_t TemplateID = 0;  // of a unit
  std::string Name;        // by which the cinematic knows him

  bool operator==(const CinematicActorEntry&) const = default;
};

}  // namespace qorv
