// A short text that moves away from an object or a position in the world, such as the damage of a hit.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Label;

class FloatTextWorldPopup final : public Component {
  QORV_TYPE(FloatTextWorldPopup, Component)
 public:
  using FinishedCallback = std::function<void(FloatTextWorldPopup*)>;

  FloatTextWorldPopup();
  ~FloatTextWorldPopup() override;

  // Return null if the popup cannot be opened. a_offset and a_direction are in canvas coordinates.
  static FloatTextWorldPopup* CreateTextFollowTransform(const std::string& a_text, SceneObject* a_follow,
                                                        Vector2 a_offset, Color a_color, Vector2 a_direction,
                                                        FinishedCallback a_onFinished, float a_lifetime);
  static FloatTextWorldPopup* CreateTextAtWorldPoint(const std::string& a_text, Vector3 a_position, Vector2 a_offset,
                                                     Color a_color, Vector2 a_direction, FinishedCallback a_onFinished,
                                                     float a_lifetime);

  float DistanceFromStart() const;  // in canvas units
  void CloseUI();

  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  static FloatTextWorldPopup* Open();
  void Init(const std::string& a_text, SceneObject* a_follow, Vector2 a_offset, Color a_color, Vector2 a_direction,
            FinishedCallback a_onFinished, float a_lifetime);
  void Place();

  // Set by the .tree file.
  Ref<Label> m_floatText;
  float m_verticalVelocity = 10;  // distance travelled during the whole lifetime

  Ref<SceneObject> m_followTransform;
  Vector2 m_localPositionOffset;
  Vector2 m_direction;
  float m_lifetime = 0;
  float m_timer = 0;
  bool m_initialized = false;
  Ref<SceneObject> m_tempLocationObject;  // created if the text is at a fixed position
  FinishedCallback m_finishedCallback;
};

}  // namespace qorv
