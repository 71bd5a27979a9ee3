// The base of the screens on which offers are made.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class DMOfferUI : public Component {
  QORV_TYPE(DMOfferUI, Component)
 public:
  static Event<bool, bool> OnOpened;  // opened (else closed), and whether something was bought
  static bool InstanceOpen();
};

}  // namespace qorv
