// Raises an event when children are added to its object or removed from it.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

struct ChildrenHooks : Component {
  void OnChildrenChanged() final { WhenChildrenChanged(); }
  virtual void WhenChildrenChanged() = 0;
};

class NumChildrenChanged final : public ChildrenHooks {
  QORV_TYPE(NumChildrenChanged, Component)
 public:
  Event<NumChildrenChanged*> OnChildrenChanged;

 private:
  void WhenChildrenChanged() override { OnChildrenChanged.Raise(this); }
};

}  // namespace qorv
