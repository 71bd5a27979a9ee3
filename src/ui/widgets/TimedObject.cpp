/*
 * Init only starts the routine, which waits out the seconds and then destroys the owner object.
 */
#include "ui/widgets/TimedObject.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TimedObject) {}

void TimedObject::Init(float a_seconds) {
  Start(DestroyCR(a_seconds));
}

Routine TimedObject::DestroyCR(float a_seconds) {
  co_await Seconds(a_seconds);
  Destroy(&Owner());
}

}  // namespace qorv
