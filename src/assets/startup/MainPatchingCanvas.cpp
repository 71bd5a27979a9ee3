#include "assets/startup/MainPatchingCanvas.h"

#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MainPatchingCanvas) {}

void MainPatchingCanvas::OnCreated() {
  m_canvas = Get<qorv::Canvas>();
  m_canvasScaler = Get<ScreenScale>();
  if (!m_canvasScaler) return;
  m_refScreenRatio = m_canvasScaler->Reference().x / m_canvasScaler->Reference().y;
  UpdateScreenRatios();
}

ScreenRect* MainPatchingCanvas::CanvasRect() const {
  return Owner().Rect();
}

// Only the ratio of the display is truncated to two decimals. Therefore, a display with exactly the reference ratio
// matches the width.
void MainPatchingCanvas::UpdateScreenRatios() {
  if (!m_canvasScaler) return;
  const float exact = static_cast<float>(Display::Width()) / static_cast<float>(Display::Height());
  const float ratio = static_cast<float>(static_cast<int32_t>(exact * 100)) / 100;
  m_canvasScaler->SetMatch(ratio > m_refScreenRatio ? 1.0f : 0.0f);
}

}  // namespace qorv
