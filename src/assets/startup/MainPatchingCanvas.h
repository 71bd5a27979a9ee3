// Adjusts the root canvas of the patching scene: its content keeps its width on tall displays and its height on wide
// ones.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Canvas;
class ScreenScale;

class MainPatchingCanvas final : public Component {
  QORV_TYPE(MainPatchingCanvas, Component)
 public:
  MainPatchingCanvas() = default;
  qorv::Canvas* Canvas() const { return m_canvas.Get(); }
  ScreenRect* CanvasRect() const;
  void UpdateScreenRatios();

  void OnCreated() override;

 private:
  Ref<qorv::Canvas> m_canvas;
  Ref<ScreenScale> m_canvasScaler;
  float m_refScreenRatio = 0;
};

}  // namespace qorv
