// The teaser before an offer: a unit, a tower or an artifact.
#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class DMBoosterTemplate;

class DMPreOfferUI final : public Component {
  QORV_TYPE(DMPreOfferUI, Component)
 public:
  static Event<> OnClosed;
  void Init(DMBoosterTemplate& a_booster, std::function<void()> a_onClosed);
};

}  // namespace qorv
