// A light of the world. Lit materials are drawn by the first one that shines on everything.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

enum class LightKind { Sun, Point, Spot };
QORV_ENUM(LightKind)

class Light final : public Component {
  QORV_TYPE(Light, Component)
 public:
  LightKind kind = LightKind::Sun;  // shines along its object's forward direction
  Color color{1, 1, 1};

  static const std::vector<Light*>& All();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

}  // namespace qorv
