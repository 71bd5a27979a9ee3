// What the simulation hears of the tutorials.
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"

namespace qorv {

class TutorialPort {
 public:
  virtual ~TutorialPort() = default;

  virtual int32_t FinalInitialTutorialID() const { return 1000; }  // the last one of a new player

  static Event<int32_t> OnTutorialMarkedComplete;  // with its id; the tutorials raise it

  static TutorialPort& Installed();  // never none
  static void Install(TutorialPort* a_port);
};

}  // namespace qorv
