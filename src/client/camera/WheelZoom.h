// Lets the mouse wheel zoom the game camera wherever two fingers can: in towns and fights, unless a screen, a tutorial
// or a moving camera prevents it.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class ScrollZoomer;

class WheelZoom final : public Component {
  QORV_TYPE(WheelZoom, Component)
 public:
  WheelZoom();
  ~WheelZoom() override;

  void OnFrame() override;

 private:
  Ref<ScrollZoomer> m_zoomer;
};

}  // namespace qorv
