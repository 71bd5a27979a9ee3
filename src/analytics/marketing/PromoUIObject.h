// Stands on each picture that advertises another game. A tap leads to its page in the store, and the picture does not
// come again, unless somebody else wants the tap.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class PromoUIObject final : public Component {
  QORV_TYPE(PromoUIObject, Component)
 public:
  std::string PromoID;
  std::function<void()> OnClickCallback;  // may be none
  float DestroyTime = 0;                  // seconds; 0 and less: it stays

  void OnClick();
  void OnFrame() override;

 private:
  float m_fElapsed = 0;
};

}  // namespace qorv
