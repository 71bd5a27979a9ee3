// Destroys its object after some seconds of game time. For effects that outlive the screen that created them.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class TimedObject final : public Component {
  QORV_TYPE(TimedObject, Component)
 public:
  void Init(float a_seconds);

 private:
  Routine DestroyCR(float a_seconds);
};

}  // namespace qorv
