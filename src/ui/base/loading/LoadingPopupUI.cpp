#include "ui/base/loading/LoadingPopupUI.h"

#include "foundation/types/Describe.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

QORV_DESCRIBE(LoadingPopupUI) {}

static Ref<LoadingPopupUI> s_instance;

LoadingPopupUI* LoadingPopupUI::Instance() {
  return s_instance.Get();
}

void LoadingPopupUI::ShowLoadingPopup() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (s_instance || !canvas) return;
  s_instance = canvas->LoadAndInstantiateTID<LoadingPopupUI>(GameSettings::Screens().LoadingPopupTID());
  if (s_instance) s_instance->Owner().MoveLast();
}

void LoadingPopupUI::HideLoadingPopup() {
  if (s_instance) Destroy(&s_instance->Owner());
  s_instance = nullptr;
}

std::shared_ptr<void> LoadingPopupUI::ShowWhileHeld() {
  ShowLoadingPopup();
  return {nullptr, [shown = s_instance](void*) {
            if (s_instance == shown) HideLoadingPopup();
          }};
}

}  // namespace qorv
