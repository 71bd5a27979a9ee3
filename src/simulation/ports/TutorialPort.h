// What the simulation hears of the tutorials.
#pragma once

#include <cstdint>

#include "foundation/Port.h"
#include "foundation/events/Event.h"

namespace qorv {

class TutorialPort : public PortOf<TutorialPort> {
 public:
  virtual ~TutorialPort() = default;

  virtual int32_t FinalInitialTutorialID() const { return 1000; }  // the last one of a new player

  static Event<int32_t> OnTutorialMarkedComplete;  // with its id; the tutorials raise it

  static TutorialPort& None();
};

}  // namespace qorv
