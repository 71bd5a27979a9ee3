// Tells that a region is completed and another one is open, and leads there.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class RegionData;

class RegionCompletedUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(RegionCompletedUI, Component)
 public:
  void Init(Ref<RegionData> a_data);  // the new one
  void CloseUI(bool a_force) override;
};

}  // namespace qorv
