// Lets the player select one of the three town layouts. Shown inside the message box for copying a layout.
#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Picture;
class Sprite;
class Toggle;

class TownSelectorView final : public Component {
  QORV_TYPE(TownSelectorView, Component)
 public:
  TownSelectorView();
  ~TownSelectorView() override;

  int32_t selectedIndex = 0;
  Event<int32_t> del_onSelection;

  void Reset(int32_t a_activatedTownIndex);
  void DisableChoice(int32_t a_index);
  void OnSelected(int32_t a_index);

 private:
  std::array<Ref<Toggle>, 3> Toggles() const;

  // Set by the .tree file.
  Ref<Sprite> m_nonActivatedTownBG;
  Ref<Sprite> m_activatedTownBG;
  Ref<Picture> m_town0BGImage;
  Ref<Picture> m_town1BGImage;
  Ref<Picture> m_town2BGImage;
  Ref<Toggle> m_town0Toggle;
  Ref<Toggle> m_town1Toggle;
  Ref<Toggle> m_town2Toggle;
};

}  // namespace qorv
