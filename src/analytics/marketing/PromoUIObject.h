// A component of all images that advertise another game. Without an OnClickCallback, a tap opens the game's page in the
// store and disables the promotion.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class PromoUIObject final : public Component {
  QORV_TYPE(PromoUIObject, Component)
 public:
  std::string PromoID;
  std::function<void()> OnClickCallback;  // may be null
  float DestroyTime = 0;                  // seconds; 0 or less: never

  void OnClick();
  void OnFrame() override;

 private:
  float m_fElapsed = 0;
};

}  // namespace qorv
