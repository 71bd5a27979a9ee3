// Information about the tutorials for the simulation.
#pragma once

#include <cstdint>

#include "foundation/Port.h"
#include "foundation/events/Event.h"

namespace qorv {

class TutorialPort : public PortOf<TutorialPort> {
 public:
  virtual ~TutorialPort() = default;

  virtual int32_t FinalInitialTutorialID() const { return 1000; }  // last tutorial for new players

  static Event<int32_t> OnTutorialMarkedComplete;  // argument: tutorial id; raised by the tutorials
};

}  // namespace qorv
