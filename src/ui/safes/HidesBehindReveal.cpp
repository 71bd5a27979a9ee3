#include "ui/safes/HidesBehindReveal.h"

#include <utility>

#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(HidesBehindReveal) {}

void HidesBehindReveal::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &HidesBehindReveal::OnRevealShown);
}
void HidesBehindReveal::OnDisabled() {
  OnRevealShown(false);
}

void HidesBehindReveal::OnRevealShown(bool a_isShown) {
  auto* group = Get<FadeGroup>();
  if (!group || std::exchange(m_isHidden, a_isShown) == a_isShown) return;
  group->SetOpacity(a_isShown ? 0 : 1);
  group->SetInteractive(!a_isShown);
  group->SetBlocksHits(!a_isShown);
}

}  // namespace qorv
