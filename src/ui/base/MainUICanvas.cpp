#include "ui/base/MainUICanvas.h"

#include <cmath>

#include "assets/AssetCacher.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/layout/CanvasOffset.h"

namespace qorv {

QORV_DESCRIBE(MainUICanvas) {
  QORV_FIELDS(m_contentTransform, m_vignietteTransform, m_debugTransform, m_excessRatio_MaxRatio);
}

static Ref<MainUICanvas> s_instance;

MainUICanvas::MainUICanvas() = default;
MainUICanvas::~MainUICanvas() = default;

MainUICanvas* MainUICanvas::Instance() {
  return s_instance.Get();
}

void MainUICanvas::OnCreated() {
  s_instance = this;
  QorvPlatformMessageBox::InstallPort(true);
  m_canvas = Get<Canvas>();
  CanvasRect = Owner().Rect();
  m_canvasScaler = Get<ScreenScale>();
  if (!m_canvasScaler) return;
  m_refScreenRatio = m_canvasScaler->Reference().x / m_canvasScaler->Reference().y;
  UpdateScreenRatios();
  Display::OnChanged.Add(this, &MainUICanvas::UpdateScreenRatios);
}

void MainUICanvas::OnDestroyed() {
  if (s_instance.Peek() != this) return;
  s_instance = nullptr;
  QorvPlatformMessageBox::InstallPort(false);
}

bool MainUICanvas::MatchingWidth() const {
  return m_canvasScaler && m_canvasScaler->Match() == 0;
}

void MainUICanvas::UpdateScreenRatios() {
  if (!m_canvasScaler) return;
  const auto width = static_cast<float>(Display::Width());
  const auto height = static_cast<float>(Display::Height());
  const Vector2 reference = m_canvasScaler->Reference();
  m_actualScreenRatio = std::trunc(width / height * 100) / 100;
  if (m_actualScreenRatio > m_refScreenRatio) {
    m_canvasScaler->SetMatch(1);
    DynmaicScaleRange =
        Lerp(1.0f, 0.0f, (m_actualScreenRatio - m_refScreenRatio) / (m_excessRatio_MaxRatio - m_refScreenRatio));
    ScalingFactor = reference.y / height;
  } else {
    m_canvasScaler->SetMatch(0);
    DynmaicScaleRange = 1;
    ScalingFactor = reference.x / width;
  }
  m_screenSize = {width * ScalingFactor, height * ScalingFactor, 0};
  m_halfScreenSize = {m_screenSize.x * 0.5f, reference.y * 0.5f, 0};
  if (!m_canvasOffset) return;
  const CanvasOffset& offset = *m_canvasOffset;
  m_offsetHalfScreenSize = {(width - offset.leftOffset() - offset.rightOffset()) * ScalingFactor * 0.5f,
                            (reference.y - offset.topOffset() - offset.bottomOffset()) * 0.5f, 0};
}

Vector3 MainUICanvas::WorldToCanvas(Vector3 a_worldPosition) const {
  const Camera* camera = Camera::Main();
  if (!CanvasRect || !camera) return {};
  const Vector3 seen = camera->WorldToViewport(a_worldPosition);
  const Vector2 pivot = CanvasRect->Pivot();
  return {(seen.x - pivot.x) * CanvasRect->Width(), (seen.y - pivot.y) * CanvasRect->Height(), 0};
}
Vector3 MainUICanvas::WorldPointsToScreenDelta(Vector3 a_start, Vector3 a_end) const {
  return WorldToCanvas(a_end) - WorldToCanvas(a_start);
}
Vector2 MainUICanvas::CorrectedScreen2DPoint(Vector2 a_point, bool a_update) {
  if (a_update) UpdateScreenRatios();
  return a_point * ScalingFactor;
}
void MainUICanvas::MoveByPixels(ScreenRect& a_part, Vector2 a_pixels) {
  const Vector3 moved = Owner().VectorToWorld(Vector3(CorrectedScreen2DPoint(a_pixels, false)));
  a_part.SetAt(a_part.At() + a_part.Owner().Parent()->VectorToLocal(moved).XY());
}

SceneObject* MainUICanvas::LoadAndInstantiateTID(int32_t a_tid) {
  return Place(a_tid, true);
}
SceneObject* MainUICanvas::Place(int32_t a_tid, bool a_isOffset) {
  SceneObject* parent = a_isOffset && m_contentTransform ? &m_contentTransform->Owner() : &Owner();
  AssetCacher* cacher = AssetCacher::Instance();  // null while the program quits
  return cacher ? cacher->InstantiateSceneObject(a_tid, parent) : nullptr;
}

}  // namespace qorv
