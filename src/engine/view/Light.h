// A light in the world. Only lights of the kind Sun have an effect: on materials with the shader "Lit" or "Ghost", and
// on the direction of shadows. If there are several, the one that was shown last is used.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

enum class LightKind { Sun, Point, Spot };
QORV_ENUM(LightKind)

// Fog: lit objects of the world fade to this colour with their distance from the centre of the world.
struct Haze {
  QORV_STRUCT(Haze)
  Color color{0.8f, 0.87f, 0.82f, 0.85f};  // the opacity is the maximum density
  float start = 190;
  float end = 430;
  bool operator==(const Haze&) const = default;
};

class Light final : public Component {
  QORV_TYPE(Light, Component)
 public:
  LightKind kind = LightKind::Sun;  // shines along the object's forward direction
  Color color{1, 1, 1};
  Haze haze;  // only for LightKind::Sun

  static const std::vector<Light*>& All();
  static const Light* Sun();  // null: a default light is used
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
  uint32_t m_shown = 0;  // increases with each light that is shown
};

}  // namespace qorv
