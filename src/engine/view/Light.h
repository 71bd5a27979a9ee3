// A light of the world. Lit materials are drawn by the sun: of several the one that was shown last.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

enum class LightKind { Sun, Point, Spot };
QORV_ENUM(LightKind)

// What lit things of the world fade to, by their distance from its middle.
struct Haze {
  QORV_STRUCT(Haze)
  Color color{0.8f, 0.87f, 0.82f, 0.85f};  // its opacity: how much of it there is at most
  float start = 190;
  float end = 430;
  bool operator==(const Haze&) const = default;
};

class Light final : public Component {
  QORV_TYPE(Light, Component)
 public:
  LightKind kind = LightKind::Sun;  // shines along its object's forward direction
  Color color{1, 1, 1};
  Haze haze;  // of a sun

  static const std::vector<Light*>& All();
  static const Light* Sun();  // none: a default one shines
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
  uint32_t m_shown = 0;  // rises with each light that is shown
};

}  // namespace qorv
