// A message that a region was completed and another one is unlocked. The player can stay or go to the world map, where
// the new island is unlocked.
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

  void Init(Ref<RegionData> a_data);  // the new region
  void OnGoClicked();
  void OnStayClicked() { CloseUI(false); }
  void CloseUI(bool a_force) override;
  void Close();  // called at the end of the closing animation, and when the world map is open

 private:
  static Routine InitCR(Ref<RegionCompletedUI> a_self, Ref<RegionData> a_region);

  // Set by the .tree file.
  Ref<Animator> m_animator;

  std::function<void()> m_goCallback;
};

}  // namespace qorv
