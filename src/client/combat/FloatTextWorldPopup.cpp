/*
 * Opens a popup through the UIManager and lets its text drift over the canvas while it follows a
 * scene object. Both factories end in Init, after which OnLateFrame advances the timer and moves
 * the text until the lifetime is over or the followed object is gone. CloseUI and OnDisabled both
 * take the callback out of its member before calling it, so it runs at most once for each Init.
 */
#include "client/combat/FloatTextWorldPopup.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(FloatTextWorldPopup) {
  QORV_FIELDS(m_floatText, m_verticalVelocity);
}

FloatTextWorldPopup::FloatTextWorldPopup() = default;
FloatTextWorldPopup::~FloatTextWorldPopup() = default;

FloatTextWorldPopup* FloatTextWorldPopup::Open() {
  return UIManager::Get().OpenUI<FloatTextWorldPopup>(GameSettings::Screens().FloatTextWorldPopupTID());
}

// If the popup cannot be opened, a_onFinished is never called.
FloatTextWorldPopup* FloatTextWorldPopup::CreateTextFollowTransform(const std::string& a_text, SceneObject* a_follow,
                                                                    Vector2 a_offset, Color a_color,
                                                                    Vector2 a_direction, FinishedCallback a_onFinished,
                                                                    float a_lifetime) {
  FloatTextWorldPopup* popup = Open();
  if (popup) popup->Init(a_text, a_follow, a_offset, a_color, a_direction, std::move(a_onFinished), a_lifetime);
  return popup;
}

FloatTextWorldPopup* FloatTextWorldPopup::CreateTextAtWorldPoint(const std::string& a_text, Vector3 a_position,
                                                                 Vector2 a_offset, Color a_color, Vector2 a_direction,
                                                                 FinishedCallback a_onFinished, float a_lifetime) {
  FloatTextWorldPopup* popup = Open();
  if (!popup) return nullptr;
  // A fixed position is turned into an object to follow, so that Init and Place need no second
  // case. The popup owns this object until OnDisabled destroys it.
  if (!popup->m_tempLocationObject) popup->m_tempLocationObject = SceneObject::New("FloatTextFollowLocation");
  popup->m_tempLocationObject->SetPosition(a_position);
  popup->Init(a_text, popup->m_tempLocationObject.Get(), a_offset, a_color, a_direction, std::move(a_onFinished),
              a_lifetime);
  return popup;
}

void FloatTextWorldPopup::Init(const std::string& a_text, SceneObject* a_follow, Vector2 a_offset, Color a_color,
                               Vector2 a_direction, FinishedCallback a_onFinished, float a_lifetime) {
  m_followTransform = a_follow;
  m_localPositionOffset = a_offset;
  // Only the direction counts, not its length: the distance comes from m_verticalVelocity alone.
  m_direction = a_direction.Normalized();
  m_finishedCallback = std::move(a_onFinished);
  m_lifetime = a_lifetime;
  m_timer = 0;
  m_initialized = true;
  if (m_floatText) {
    m_floatText->SetText(a_text);
    m_floatText->SetColor(a_color);
  }
  // Placed at once, so that the text does not wait for the next OnLateFrame at an old position.
  if (m_followTransform) Place();
}

// With m_verticalVelocity 10 and a lifetime of 2 seconds, the result is 2.5 after half a second
// and stays at 10 from the end on. A lifetime of 0 gives the full distance, which avoids dividing
// by zero.
float FloatTextWorldPopup::DistanceFromStart() const {
  if (!m_followTransform || !Owner().Shown() || m_lifetime <= 0) return m_verticalVelocity;
  return m_verticalVelocity * std::min(m_timer / m_lifetime, 1.0f);
}

// The caller must make sure that m_followTransform is set. The position is calculated anew each
// time, so the text keeps up with an object that moves.
void FloatTextWorldPopup::Place() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || !Owner().Rect()) return;
  const Vector2 drift = m_direction * DistanceFromStart() + m_localPositionOffset;
  Owner().Rect()->SetAt(canvas->WorldToCanvas(m_followTransform->Position()).XY() + drift);
}

void FloatTextWorldPopup::OnLateFrame() {
  if (!m_initialized) return;
  m_timer += Clock::Step();
  if (m_timer >= m_lifetime || !m_followTransform) {
    CloseUI();
  } else {
    Place();
  }
}

void FloatTextWorldPopup::CloseUI() {
  m_initialized = false;
  // Called before the UIManager closes the popup, so the callback still finds the followed object
  // and the timer unchanged.
  if (const auto tell = std::exchange(m_finishedCallback, nullptr)) tell(this);
  UIManager::Get().CloseUI(this);
}

void FloatTextWorldPopup::OnDisabled() {
  m_initialized = false;
  m_lifetime = m_timer = 0;
  Destroy(m_tempLocationObject.Get());
  m_tempLocationObject = nullptr;
  // Also call the callback if the popup is closed by other code.
  if (const auto tell = std::exchange(m_finishedCallback, nullptr)) tell(this);
}

}  // namespace qorv
