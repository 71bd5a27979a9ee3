// Scales a part of a screen down on very wide displays.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class UIDynamicScale final : public Component {
  QORV_TYPE(UIDynamicScale, Component)
 public:
  void OnStarted() override;

 private:
  float m_scaleAtNormalRatio = 1;
  float m_scaleAtExcessRatioMax = 0.9f;
};

}  // namespace qorv
