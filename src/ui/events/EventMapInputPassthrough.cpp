#include "ui/events/EventMapInputPassthrough.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "engine/view/Texture.h"
#include "foundation/Busy.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

QORV_DESCRIBE(EventMapInputPassthrough) {
  QORV_FIELDS(m_rawImage, m_cannotUseMapDuringGracePerdoidLT);
}

EventMapInputPassthrough::EventMapInputPassthrough() = default;
EventMapInputPassthrough::~EventMapInputPassthrough() = default;

SceneObject* EventMapInputPassthrough::MapTransform() const {
  return m_rawImage ? &m_rawImage->Owner() : nullptr;
}

void EventMapInputPassthrough::OnCreated() {
  Display::OnChanged.AddWhileRunning(this, &EventMapInputPassthrough::ShowCamera);
}
void EventMapInputPassthrough::OnEnabled() {
  ShowCamera();
}
void EventMapInputPassthrough::OnDisabled() {
  Release();
}

void EventMapInputPassthrough::ShowCamera() {
  Release();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  Camera* camera = QorvSimCamera::MainCamera();
  if (!m_rawImage || !canvas || !camera) return;
  const Vector3 size = canvas->ScreenSize();
  m_mapRenderTexture = CameraPicture::Make(static_cast<int>(size.x), static_cast<int>(size.y));
  camera->SetTarget(m_mapRenderTexture);
  m_rawImage->SetTexture(m_mapRenderTexture);
  ScreenRect* rect = m_rawImage->Get<ScreenRect>();
  if (!rect || !canvas->CanvasRect) return;
  rect->SetSize(Axis::Horizontal, canvas->CanvasRect->Width());
  rect->SetSize(Axis::Vertical, canvas->CanvasRect->Height());
  // On very wide displays, the picture must be larger to fill its frame, which then cuts off more of the height.
  constexpr float c_least = 0.68f;
  const float scale = rect->Parent() ? std::max(c_least, rect->Parent()->Width() / rect->Width()) : c_least;
  rect->Owner().SetLocalScale({scale, scale, 1});
  QorvSimCamera::Instance()->SetMinimumHeight(scale / c_least);
}

void EventMapInputPassthrough::Release() {
  if (!m_mapRenderTexture) return;
  Camera* camera = QorvSimCamera::MainCamera();
  if (camera && camera->Target() == m_mapRenderTexture) {
    camera->SetTarget(nullptr);
    QorvSimCamera::Instance()->SetMinimumHeight(0);
  }
  m_mapRenderTexture->Release();
  m_mapRenderTexture = nullptr;
}

void EventMapInputPassthrough::OnPointerClick(PointerData& a_data) {
  if ((a_data.at - a_data.pressedAt).Magnitude() > Pointers::DragDistance()) return;  // a drag
  const ScreenRect* rect = Get<ScreenRect>();
  const Camera* camera = QorvSimCamera::MainCamera();
  InputManager* input = InputManager::Instance();
  const Canvas* canvas = rect ? rect->GetCanvas() : nullptr;
  Vector2 at;
  if (!canvas || !Canvas::ScreenToLocal(*rect, a_data.at, canvas->Root().GetCamera(), at)) return;
  if (InGracePeriod) {
    HUDFloatyTxt::EmitCenteredFloatyText(m_cannotUseMapDuringGracePerdoidLT, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
    return;
  }
  if (!camera || !input) return;
  const Rect area = rect->Area();
  const Busy skipping(input->m_skipBlockingUICheck);
  input->OnTouchUpEvent(camera->ViewportToPixel({(at.x - area.x) / area.width, (at.y - area.y) / area.height}));
}

}  // namespace qorv
