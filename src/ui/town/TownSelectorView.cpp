#include "ui/town/TownSelectorView.h"

#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(TownSelectorView) {
  QORV_FIELDS(m_nonActivatedTownBG, m_activatedTownBG, m_town0BGImage, m_town1BGImage, m_town2BGImage, m_town0Toggle,
              m_town1Toggle, m_town2Toggle);
  QORV_METHODS(OnSelected);
}

TownSelectorView::TownSelectorView() = default;
TownSelectorView::~TownSelectorView() = default;

std::array<Ref<Toggle>, 3> TownSelectorView::Toggles() const {
  return {m_town0Toggle, m_town1Toggle, m_town2Toggle};
}

void TownSelectorView::Reset(int32_t a_activatedTownIndex) {
  for (const Ref<Toggle>& toggle : Toggles()) UIUtils::SetInteractive(toggle, true);
  int32_t index = 0;
  for (const Ref<Picture>& back : {m_town0BGImage, m_town1BGImage, m_town2BGImage}) {
    if (back) back->SetSprite(index == a_activatedTownIndex ? m_activatedTownBG : m_nonActivatedTownBG);
    ++index;
  }
}
void TownSelectorView::DisableChoice(int32_t a_index) {
  if (a_index >= 0 && a_index < 3) UIUtils::SetInteractive(Toggles()[static_cast<size_t>(a_index)], false);
}
void TownSelectorView::OnSelected(int32_t a_index) {
  selectedIndex = a_index;
  del_onSelection.Raise(a_index);
}

}  // namespace qorv
