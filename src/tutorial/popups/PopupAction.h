// Shows something over the screens as long as its list runs: a bubble, a hand, a frame. It lies on an object that is
// found by its name, at an edge of the screen, or where its template has it.
//
// Derived steps that find their object otherwise set m_attachTarget in CanStart.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/math/Vectors.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class MainUICanvas;
class SceneObject;
class ScreenRect;

class PopupAction : public StatefulAction {
  QORV_TYPE(PopupAction, StatefulAction)
 public:
  enum class AttachMode : int32_t {
    POSITION,
    BOUNDS_CENTER,
    BOUNDS_FILL,
    BOUNDS_SYMMETRIC,  // as far on both sides of the object's own place
    AS_CHILD,
    // On the screen. On an object they fill its bounds.
    ALIGN_RIGHT,
    ALIGN_LEFT,
    ALIGN_TOP,
    ALIGN_BOTTOM,
    ALIGN_TOPLEFT,
    ALIGN_TOPRIGHT,
    ALIGN_BOTTOMLEFT,
    ALIGN_BOTTOMRIGHT,
  };
  // From the corners, in canvas units.
  static constexpr float POPUP_SIDE_OFFSET = 200;
  static constexpr float POPUP_TOP_OFFSET = -200;
  static constexpr float POPUP_BOTTOM_OFFSET = 225;

  PopupAction();
  ~PopupAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

  // Each may be none; nothing happens then.
  static void AttachToTarget(SceneObject* a_objectToAttach, SceneObject* a_target, AttachMode a_attachMode);
  static void AlignToScreen(ScreenRect* a_objectToAttach, AttachMode a_attachMode, float a_scale);

 protected:
  // Where a point of the target, on a screen or in the world, is seen below that screen object.
  static Vector2 PlaceBelow(const SceneObject& a_parent, const SceneObject& a_target, Vector3 a_point);
  // A new popup below that object, as its template has it; none without one.
  SceneObject* CreatePopup(SceneObject* a_parent);
  void TurnAndMirror();
  // Places it anew when the window has got another size, or what it lies at.
  void FollowWindow();
  virtual void PlaceAnew(const MainUICanvas& a_canvas);

  int32_t m_popupTID = 0;
  std::string m_objectToAttachTo;
  AttachMode m_attachMode = AttachMode::POSITION;
  Vector2 m_positionOffset;
  float m_rotation = 0;       // degrees
  bool m_mirror = false;      // left and right
  std::string m_fadeTrigger;  // of its animator: it goes when that clip is over

  Ref<SceneObject> m_attachTarget;
  Ref<SceneObject> m_popupInstance;

 private:
  void Place(const MainUICanvas& a_canvas);

  // As its template has it.
  Vector2 m_authoredAt;
  Vector2 m_authoredSize;
  // Of the content of the screen: when the popup was placed, and at the last check.
  Vector2 m_placedFor;
  Vector2 m_lastSize;
  // What is just coming up grows, and is laid out after the popup was placed: it is placed again until that lies still.
  Bounds m_targetArea;
  uint64_t m_lookedIn = 0;  // frame
  bool m_isTargetComing = false;
};
QORV_ENUM(PopupAction::AttachMode)

}  // namespace qorv
