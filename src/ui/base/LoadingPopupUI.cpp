#include "ui/base/LoadingPopupUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LoadingPopupUI) {}

static Ref<LoadingPopupUI> s_instance;

LoadingPopupUI* LoadingPopupUI::Instance() {
  return s_instance.Get();
}
void LoadingPopupUI::ShowLoadingPopup() {
  NotBuilt("LoadingPopupUI::ShowLoadingPopup");
}
void LoadingPopupUI::HideLoadingPopup() {
  if (s_instance) Destroy(&s_instance->Owner());
  s_instance = nullptr;
}

}  // namespace qorv
