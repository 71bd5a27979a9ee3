// Shows a popup above the screens while its StatefulActionList runs, for example a speech bubble, a hand or a frame. It
// is placed at an object that is found by its name, at an edge of the screen, or at the position in its template.
//
// Derived classes that find their target in another way must set m_attachTarget in CanStart.
#pragma once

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
    BOUNDS_SYMMETRIC,  // like BOUNDS_FILL, but extended to be symmetric around the object's position
    AS_CHILD,
    // Aligned with the edges of the screen. With a target object, these modes work like BOUNDS_FILL.
    ALIGN_RIGHT,
    ALIGN_LEFT,
    ALIGN_TOP,
    ALIGN_BOTTOM,
    ALIGN_TOPLEFT,
    ALIGN_TOPRIGHT,
    ALIGN_BOTTOMLEFT,
    ALIGN_BOTTOMRIGHT,
  };
  // Distances from the corners of the screen, in canvas units.
  static constexpr float POPUP_SIDE_OFFSET = 200;
  static constexpr float POPUP_TOP_OFFSET = -200;
  static constexpr float POPUP_BOTTOM_OFFSET = 225;

  PopupAction();
  ~PopupAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

  // AttachToTarget and AlignToScreen do nothing if an object is null.
  static void AttachToTarget(SceneObject* a_objectToAttach, SceneObject* a_target, AttachMode a_attachMode);
  static void AlignToScreen(ScreenRect* a_objectToAttach, AttachMode a_attachMode, float a_scale);

 protected:
  // Converts a_point, which belongs to a_target on a screen or in the world, to the space of the screen object
  // a_parent.
  static Vector2 PlaceBelow(const SceneObject& a_parent, const SceneObject& a_target, Vector3 a_point);
  // Creates the popup below a_parent, as defined by its template. Returns null if a_parent is null or there is no
  // template.
  SceneObject* CreatePopup(SceneObject* a_parent);
  void TurnAndMirror();
  // Places the popup again if the window was resized or the target has moved, for example with its list.
  void FollowWindow();
  virtual void PlaceAnew(const MainUICanvas& a_canvas);

  int32_t m_popupTID = 0;
  std::string m_objectToAttachTo;
  AttachMode m_attachMode = AttachMode::POSITION;
  Vector2 m_positionOffset;
  float m_rotation = 0;   // degrees
  bool m_mirror = false;  // swaps left and right
  // An animator trigger for fading out. If it is set, CleanUp sets the trigger and destroys the popup after the length
  // of the clip that plays at that time.
  std::string m_fadeTrigger;

  Ref<SceneObject> m_attachTarget;
  Ref<SceneObject> m_popupInstance;

 private:
  void Place(const MainUICanvas& a_canvas);

  // The position and size defined by the template.
  Vector2 m_authoredAt;
  Vector2 m_authoredSize;
  // The size of the canvas content when the popup was last placed, and at the last check.
  Vector2 m_placedFor;
  Vector2 m_lastSize;
  Bounds m_targetArea;  // when the popup was last placed
};
QORV_ENUM(PopupAction::AttachMode)

}  // namespace qorv
