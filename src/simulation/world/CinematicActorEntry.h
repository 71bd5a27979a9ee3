// A character who can appear in the cinematics of a point of interest.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/types/TypeOf.h"

namespace qorv {

struct CinematicActorEntry {
  QORV_STRUCT(CinematicActorEntry)
  int32_t TemplateID = 0;  // the unit that plays the character
  std::string Name;        // used by the cinematic to refer to the character

  bool operator==(const CinematicActorEntry&) const = default;
};

}  // namespace qorv
