#include "client/camera/WheelZoom.h"

#include "client/camera/QorvSimCamera.h"
#include "client/camera/ScrollZoomer.h"
#include "client/input/InputManager.h"
#include "engine/screen/Input.h"
#include "foundation/types/Describe.h"
#include "ui/base/Screens.h"

namespace qorv {

QORV_DESCRIBE(WheelZoom) {}

constexpr float c_damping = 0.5f;       // seconds
constexpr float c_sensitivity = 0.15f;  // one row changes the distance by about a quarter

WheelZoom::WheelZoom() : m_zoomer(New<ScrollZoomer>(c_damping, c_sensitivity)) {}
WheelZoom::~WheelZoom() = default;

// The same conditions as for a pinch, see InputManager::ProcessMultiTouch and its callers.
static bool CanZoom() {
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  InputManager* input = InputManager::Instance();
  return camera && camera->Mode() == CamMode::Normal && !Screens::IsMapOpen() && input && input->CanDragCamera() &&
         !input->ExternalDraggedObject() && !input->IsUIBlockingWorldInteraction() && !InputManager::IsPointerOverUI();
}

void WheelZoom::OnFrame() {
  const float rows = Input::Wheel().y;
  if (rows != 0 && CanZoom()) m_zoomer->Zoom(rows);
}

}  // namespace qorv
