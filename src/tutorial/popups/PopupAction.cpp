/*
 * Creates a popup from a template and keeps it at its target or at the screen's edge. CanStart
 * must come first, because it sets m_attachTarget, which CreatePopup and Place read. Start notes
 * the template's position and size before Place changes them; afterwards CheckResult calls
 * FollowWindow, which returns to those values through PlaceAnew and places the popup again if the
 * layout has changed. CleanUp drops the references and destroys the popup, after its fade-out if
 * it has one.
 */
#include "tutorial/popups/PopupAction.h"

#include <algorithm>
#include <cmath>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/UprightScale.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/tasks/Runnable.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/layout/KeepInParent.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/tutorial/GivesWay.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PopupAction::AttachMode) {
  type.In<PopupAction>();
  QORV_MEMBERS(PopupAction::AttachMode, POSITION, BOUNDS_CENTER, BOUNDS_FILL, BOUNDS_SYMMETRIC, AS_CHILD, ALIGN_RIGHT,
               ALIGN_LEFT, ALIGN_TOP, ALIGN_BOTTOM, ALIGN_TOPLEFT, ALIGN_TOPRIGHT, ALIGN_BOTTOMLEFT, ALIGN_BOTTOMRIGHT);
}
QORV_DESCRIBE(PopupAction) {
  QORV_FIELDS(m_popupTID, m_objectToAttachTo, m_attachMode, m_positionOffset, m_rotation, m_mirror, m_fadeTrigger);
}

PopupAction::PopupAction() = default;
PopupAction::~PopupAction() = default;

// An empty name is no failure: the popup then has no target and Place aligns it with the screen.
// FollowWindow calls this again while the popup is shown, and since it is virtual, derived classes
// repeat their own search.
bool PopupAction::CanStart() {
  if (m_objectToAttachTo.empty()) {
    m_attachTarget = nullptr;
    return true;
  }
  m_attachTarget = GameObject_Extension::FindOrFindClone(m_objectToAttachTo);
  return m_attachTarget != nullptr;
}

SceneObject* PopupAction::CreatePopup(SceneObject* a_parent) {
  m_popupInstance =
      m_popupTID != 0 && a_parent ? AssetCacher::Get().InstantiateSceneObject(m_popupTID, a_parent) : nullptr;
  auto* manners = m_popupInstance ? m_popupInstance->Get<GivesWay>() : nullptr;
  if (manners) manners->SetTarget(m_attachTarget);
  return m_popupInstance.Get();
}

static bool IsAlongTopOrBottom(PopupAction::AttachMode a_mode) {
  return a_mode == PopupAction::AttachMode::ALIGN_TOP || a_mode == PopupAction::AttachMode::ALIGN_BOTTOM;
}
static bool IsAlongASide(PopupAction::AttachMode a_mode) {
  return a_mode == PopupAction::AttachMode::ALIGN_LEFT || a_mode == PopupAction::AttachMode::ALIGN_RIGHT;
}

// Converts an authored offset from the centre of an edge, so that the distance from the corner is the same on all
// displays.
static float FromCorner(float a_offset, float a_half, float a_safeHalf) {
  // With an offset of 300, a safe half of 800 and a full half of 960, the popup was authored 500
  // from the corner, so the result is 960 - 500 = 460; -300 gives -460. The sign of 0 is 0, so a
  // centred popup stays centred.
  const auto sign = static_cast<float>((a_offset > 0) - (a_offset < 0));
  return sign * (a_half - (a_safeHalf - std::abs(a_offset)));
}

static Bounds BoundsOf(const SceneObject& a_target) {
  const ScreenRect* rect = a_target.Rect();
  if (!rect) return GameObject_Extension::GetTotalBounds(const_cast<SceneObject*>(&a_target));
  Bounds bounds(a_target.Position(), Vector3());
  for (const Vector3 corner : rect->Corners()) bounds.Encapsulate(corner);
  return bounds;
}

// Scrolls the list of a_target if the player does not see it. Waits before, because a new list is laid out later. Does
// nothing if the popup is gone by then.
static Routine ScrollToCR(Ref<SceneObject> a_popup, Ref<SceneObject> a_target) {
  co_await Seconds(0.3f);
  if (!a_popup || !a_target || !GivesWay::IsClipped(*a_target)) co_return;
  ScrollRectUtils::CenterScrollRectToItem(a_target->GetInParents<ScrollView>(), a_target->Rect(), 0.3f);
}

void PopupAction::Start() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const SceneObject* popup =
      canvas && canvas->OffsetTransform() ? CreatePopup(&canvas->OffsetTransform()->Owner()) : nullptr;
  if (!popup) return;
  // The popup is placed without waiting for the scrolling. When the list moves later, FollowWindow
  // notices the new bounds of the target.
  if (m_attachTarget) Runnable::Run(ScrollToCR(m_popupInstance, m_attachTarget), "PopupAction.ScrollTo");
  const ScreenRect* rect = popup->Rect();
  // Place adds the offset to the current position and can replace the size, so PlaceAnew needs
  // these values as its starting point. Otherwise, an offset of 50 would add up to 100 when a
  // popup that is aligned with nothing is placed a second time.
  m_authoredAt = rect ? rect->At() : popup->LocalPosition().XY();
  m_authoredSize = rect ? rect->SizeDelta() : Vector2();
  Place(*canvas);
  TurnAndMirror();
}

void PopupAction::Place(const MainUICanvas& a_canvas) {
  SceneObject* popup = m_popupInstance.Get();
  const Vector2 size = a_canvas.OffsetTransform()->Size();
  // Both sizes are set, so that FollowWindow sees no resize until the canvas changes again.
  m_placedFor = m_lastSize = size;
  Vector2 offset = m_positionOffset;
  if (m_attachTarget) {
    m_targetArea = BoundsOf(*m_attachTarget);
    AttachToTarget(popup, m_attachTarget.Get(), m_attachMode);
  } else {
    // Enlarged popups also have a larger distance from the edges.
    const float scale = UprightScale::Of(*popup);
    offset = offset * scale;
    AlignToScreen(popup->Rect(), m_attachMode, scale);
    const Vector2 half = size * 0.5f;
    const Vector3 safeHalf = a_canvas.OffsetHalfScreenSize();
    if (IsAlongTopOrBottom(m_attachMode)) {
      constexpr float c_margin = 16;
      // With a centred pivot, the popup can move this far before its edge enters the margin: for
      // half a width of 960 and a popup 400 wide at scale 1, 960 - 16 - 200 = 744. If the popup is
      // too wide for the screen, the range shrinks to 0 and the popup is centred.
      const float room = std::max(0.0f, half.x - c_margin - popup->Rect()->Width() * scale * 0.5f);
      offset.x = std::clamp(FromCorner(offset.x, half.x, safeHalf.x), -room, room);
    }
    if (IsAlongASide(m_attachMode)) offset.y = FromCorner(offset.y, half.y, safeHalf.y);
  }
  popup->SetLocalPosition(popup->LocalPosition() + Vector3(offset, 0));
  if (!m_attachTarget || m_attachMode == AttachMode::AS_CHILD || !popup->Get<TutorialDialogPopup>()) return;
  const float scale = UprightScale::Of(*popup);  // only speech bubbles must stay inside the screen
  const Rect area = popup->Rect()->Area();
  KeepInParent(*popup, {area.x * scale, area.y * scale, area.width * scale, area.height * scale});
}

StatefulAction::ActionResult PopupAction::CheckResult(GameInstance* /*a_game*/) {
  FollowWindow();
  return Succeeded;
}

// A resize from A to B is handled at the second check with size B: the first one only stores B in
// m_lastSize, the next finds it unchanged but different from m_placedFor. If CanStart then fails,
// m_placedFor keeps its value, so the search is repeated at the next check.
void PopupAction::FollowWindow() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_popupInstance || !canvas || !canvas->OffsetTransform()) return;
  const Vector2 size = canvas->OffsetTransform()->Size();
  const bool isTargetGone = !m_attachTarget && !m_objectToAttachTo.empty();
  // Wait for one more check after a change, since the screens are laid out later in the same frame.
  const bool isResized = std::exchange(m_lastSize, size) == size && size != m_placedFor;
  // If there is no such target now, the popup stays where it is: the player may have to close it.
  if ((isTargetGone || isResized) && CanStart()) return PlaceAnew(*canvas);
  // While the target is hidden, its movements are ignored and the popup keeps its place.
  if (m_attachTarget && m_attachTarget->Shown() && BoundsOf(*m_attachTarget) != m_targetArea) PlaceAnew(*canvas);
}

// Moves the existing popup instead of creating a new one, since other steps may listen to its buttons.
void PopupAction::PlaceAnew(const MainUICanvas& a_canvas) {
  if (auto* manners = m_popupInstance->Get<GivesWay>()) manners->SetTarget(m_attachTarget);
  if (ScreenRect* rect = m_popupInstance->Rect()) {
    rect->SetAt(m_authoredAt);
    rect->SetSizeDelta(m_authoredSize);
  } else {
    m_popupInstance->SetLocalPosition(Vector3(m_authoredAt, 0));
  }
  Place(a_canvas);
}

// Must run only once per popup: a second call would negate the x scale again and undo the
// mirroring. PlaceAnew therefore leaves it out.
void PopupAction::TurnAndMirror() {
  m_popupInstance->Turn(Vector3::Forward, m_rotation);
  if (!m_mirror) return;
  const Vector3 scale = m_popupInstance->LocalScale();
  m_popupInstance->SetLocalScale({-scale.x, scale.y, scale.z});
}

// Returns the camera that shows the object, or null if the object is on a canvas without a camera.
static const Camera* CameraOf(const SceneObject& a_object) {
  const Canvas* canvas = a_object.GetInParents<Canvas>();
  if (!canvas || canvas->Root().InWorld()) return QorvSimCamera::MainCamera();
  return canvas->Root().GetCamera();
}

// The two cameras can differ, for example when an object in the world is marked on a canvas. If
// the parent has no ScreenRect, the result is (0, 0).
Vector2 PopupAction::PlaceBelow(const SceneObject& a_parent, const SceneObject& a_target, Vector3 a_point) {
  Vector2 place;
  if (const ScreenRect* rect = a_parent.Rect()) {
    Canvas::WorldToLocal(*rect, a_point, CameraOf(a_target), CameraOf(a_parent), place);
  }
  return place;
}

// Extends the range so that both ends have the same distance from a_middle.
static void Widen(float a_middle, float& a_min, float& a_max) {
  // For a middle of 10 and a range from 4 to 12, the reach is 6, so the range becomes 4 to 16.
  const float reach = std::max(a_middle - a_min, a_max - a_middle);
  a_min = a_middle - reach;
  a_max = a_middle + reach;
}

// Sets the position, and for the filling modes also the size, without m_positionOffset, which
// Place adds afterwards. BOUNDS_FILL and the ALIGN modes have no branch of their own: they reach
// the end of the method.
void PopupAction::AttachToTarget(SceneObject* a_objectToAttach, SceneObject* a_target, AttachMode a_attachMode) {
  if (!a_objectToAttach || !a_target) return;
  if (a_attachMode == AttachMode::AS_CHILD) {
    a_objectToAttach->SetParent(a_target, Keep::Local);
    a_objectToAttach->SetLocalPosition({});
    return;
  }
  const SceneObject* parent = a_objectToAttach->Parent();
  const bool isOnCanvas = parent && parent->Rect() && parent->GetInParents<Canvas>();
  if (!isOnCanvas) return a_objectToAttach->SetPosition(a_target->Position());
  if (a_attachMode == AttachMode::POSITION) {
    return a_objectToAttach->SetLocalPosition(Vector3(PlaceBelow(*parent, *a_target, a_target->Position()), 0));
  }
  const Bounds bounds = BoundsOf(*a_target);
  ScreenRect* rect = a_objectToAttach->Rect();
  // Without a ScreenRect there is no size to set, so the filling modes fall back to the centre.
  if (a_attachMode == AttachMode::BOUNDS_CENTER || !rect) {
    return a_objectToAttach->SetLocalPosition(Vector3(PlaceBelow(*parent, *a_target, bounds.center), 0));
  }

  Vector3 min = bounds.Min();
  Vector3 max = bounds.Max();
  if (a_attachMode == AttachMode::BOUNDS_SYMMETRIC) {
    const Vector3 middle = a_target->Position();
    Widen(middle.x, min.x, max.x);
    Widen(middle.y, min.y, max.y);
  }
  // Two opposite corners are enough: if they land at (100, 40) and (300, 120), the popup becomes
  // 200 by 80 with its centre at (200, 80). The absolute values below allow for corners that
  // change sides in the conversion.
  const Vector2 one = PlaceBelow(*parent, *a_target, min);
  const Vector2 other = PlaceBelow(*parent, *a_target, max);
  // If the popup is stretched over its parent, its size delta is added to the size of the target.
  const bool isStretched = rect->AnchorMin() == Vector2(0, 0) && rect->AnchorMax() == Vector2(1, 1);
  const Vector2 extra = isStretched ? rect->SizeDelta() : Vector2();
  rect->SetSize(Axis::Horizontal, std::abs(other.x - one.x) + extra.x);
  rect->SetSize(Axis::Vertical, std::abs(other.y - one.y) + extra.y);
  a_objectToAttach->SetLocalPosition(Vector3((one + other) * 0.5f, 0));
}

// Positions are measured from the centre of the screen. With half a width of 960 and a scale of 1,
// left is 200 - 960 = -760, and the right corners use its negative, 760. With half a height of
// 540, top is 540 - 200 = 340 and bottom is 225 - 540 = -315.
void PopupAction::AlignToScreen(ScreenRect* a_objectToAttach, AttachMode a_attachMode, float a_scale) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!a_objectToAttach || !canvas || !canvas->OffsetTransform()) return;
  const Vector2 half = canvas->OffsetTransform()->Size() * 0.5f;
  const float left = POPUP_SIDE_OFFSET * a_scale - half.x;
  const float top = half.y + POPUP_TOP_OFFSET * a_scale;
  const float bottom = POPUP_BOTTOM_OFFSET * a_scale - half.y;
  switch (a_attachMode) {
    case AttachMode::ALIGN_RIGHT:
      return a_objectToAttach->SetAt({half.x, 0});
    case AttachMode::ALIGN_LEFT:
      return a_objectToAttach->SetAt({-half.x, 0});
    case AttachMode::ALIGN_TOP:
      return a_objectToAttach->SetAt({0, half.y});
    case AttachMode::ALIGN_BOTTOM:
      return a_objectToAttach->SetAt({0, -half.y});
    case AttachMode::ALIGN_TOPLEFT:
      return a_objectToAttach->SetAt({left, top});
    case AttachMode::ALIGN_TOPRIGHT:
      return a_objectToAttach->SetAt({-left, top});
    case AttachMode::ALIGN_BOTTOMLEFT:
      return a_objectToAttach->SetAt({left, bottom});
    case AttachMode::ALIGN_BOTTOMRIGHT:
      return a_objectToAttach->SetAt({-left, bottom});
    // POSITION, the BOUNDS modes and AS_CHILD keep the template's position.
    default:
      return;
  }
}

// m_popupInstance is emptied at once, so FollowWindow leaves the popup alone while it fades out.
void PopupAction::CleanUp() {
  m_attachTarget = nullptr;
  const Ref<SceneObject> popup = std::exchange(m_popupInstance, nullptr);
  Animator* animator = popup && !m_fadeTrigger.empty() ? popup->Get<Animator>() : nullptr;
  if (!animator || !animator->HasGraph()) return Destroy(popup);
  animator->Trigger(m_fadeTrigger);
  const auto clips = animator->Clips();
  Destroy(popup.Get(), clips.empty() ? 0 : clips.front().length);
}

}  // namespace qorv
