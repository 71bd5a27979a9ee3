// Tells that a region is completed and another one is open. The player stays, or goes to the world map and sees the new
// island unlock.
#pragma once

#include <functional>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class RegionData;

class RegionCompletedUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(RegionCompletedUI, Component)
 public:
  RegionCompletedUI();
  ~RegionCompletedUI() override;

  void Init(Ref<RegionData> a_data);  // the new one
  void OnGoClicked();
  void OnStayClicked() { CloseUI(false); }
  void CloseUI(bool a_force) override;
  void Close();  // at the end of its animation

 private:
  static Routine InitCR(Ref<RegionCompletedUI> a_self, Ref<RegionData> a_region);

  // Set in the content.
  Ref<Animator> m_animator;

  std::function<void()> m_goCallback;
};

}  // namespace qorv
